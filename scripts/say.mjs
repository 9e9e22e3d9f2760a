// What the set-up says to whoever starts the program, in the language of the computer. Plain JavaScript, since it
// speaks before anything is installed.

/** Also said by who packs the program for others. */
export const electronMissing =
  'Electron 未能下载：请检查网络，需要代理时设置 HTTPS_PROXY，在中国大陆把 ELECTRON_MIRROR 设为 Electron 安装文档（electronjs.org）中的镜像地址，然后重新启动。'

/** Each text with its other three languages, in the order of the program's own message table. */
const texts = {
  正在安装程序包: ['正在安裝套件', 'Installing packages', '패키지를 설치하는 중'],
  正在安装浏览器和字体: ['正在安裝瀏覽器和字型', 'Installing the browser and fonts', '브라우저와 글꼴을 설치하는 중'],
  '请安装这些系统软件包：{0}': [
    '請安裝這些系統套件：{0}',
    'Install these system packages: {0}',
    '다음 시스템 패키지를 설치하세요: {0}',
  ],
  '请从 nodejs.org 安装 Node.js 24 或更高版本，然后重新启动。': [
    '請從 nodejs.org 安裝 Node.js 24 或更新版本，然後重新啟動。',
    'Install Node.js 24 or newer from nodejs.org, then start again.',
    'nodejs.org에서 Node.js 24 이상을 설치한 다음 다시 시작하세요.',
  ],
  '另一个窗口正在准备程序，请稍候。': [
    '另一個視窗正在準備程式，請稍候。',
    'Another window is preparing the program: please wait.',
    '다른 창에서 프로그램을 준비하고 있습니다. 잠시 기다려 주세요.',
  ],
  '中文和韩文圣经未能下载，先用示例代替；以后启动时会再试。': [
    '中文和韓文聖經無法下載，先用範例代替；以後啟動時會再試。',
    'The Chinese and Korean Bible texts could not be fetched: samples stand in until a later start.',
    '중국어와 한국어 성경을 내려받지 못해 예시로 대신합니다. 다음에 시작할 때 다시 시도합니다.',
  ],
  '正在下载 Electron（约 120 MB），可能需要几分钟': [
    '正在下載 Electron（約 120 MB），可能需要幾分鐘',
    'Fetching Electron (some 120 MB), which may take minutes',
    'Electron(약 120 MB)을 내려받는 중이며 몇 분 걸릴 수 있습니다',
  ],
  [electronMissing]: [
    'Electron 無法下載：請檢查網路，需要代理伺服器時設定 HTTPS_PROXY，在中國大陸把 ELECTRON_MIRROR 設為 Electron 安裝文件（electronjs.org）中的鏡像位址，然後重新啟動。',
    'Electron could not be fetched: check the network, set HTTPS_PROXY where a proxy is needed, in mainland China set ELECTRON_MIRROR to the mirror that Electron’s installation guide (electronjs.org) names, then start again.',
    'Electron을 내려받지 못했습니다. 네트워크를 확인하고, 프록시가 필요하면 HTTPS_PROXY를, 중국 본토에서는 ELECTRON_MIRROR를 Electron 설치 안내(electronjs.org)에 나온 미러 주소로 설정한 다음 다시 시작하세요.',
  ],
  'Windows 的“智能应用控制”拦住了没有证书的程序：请在“Windows 安全中心 > 应用和浏览器控制 > 智能应用控制设置”中将它关闭，然后重新启动。':
    [
      'Windows 的「智慧型應用程式控制」擋住了沒有憑證的程式：請在「Windows 安全性 > 應用程式與瀏覽器控制 > 智慧型應用程式控制設定」中將它關閉，然後重新啟動。',
      'Windows’ Smart App Control refuses programs without a certificate: turn it off under “Windows Security > App & browser control > Smart App Control settings”, then start again.',
      'Windows의 ‘스마트 앱 컨트롤’이 인증서가 없는 프로그램을 막았습니다. ‘Windows 보안 > 앱 및 브라우저 컨트롤 > 스마트 앱 컨트롤 설정’에서 끈 다음 다시 시작하세요.',
    ],
  '岚光投影已启动，可以关闭这个窗口。日志：{0}': [
    '岚光投影已啟動，可以關閉這個視窗。記錄檔：{0}',
    'Velarion has started, and this window can be closed. Log: {0}',
    'Velarion이 시작되었으며 이 창은 닫아도 됩니다. 로그: {0}',
  ],
  '圣经还是示例，不能发布：请联网后重试，或用 SCRIPTURE_TEXTS 指定存放圣经的文件夹。': [
    '聖經還是範例，不能發布：請連上網路後重試，或用 SCRIPTURE_TEXTS 指定存放聖經的資料夾。',
    'The Bible texts are still samples, which no release may hold: try again online, or name the folder with the texts in SCRIPTURE_TEXTS.',
    '성경이 아직 예시여서 배포할 수 없습니다. 인터넷에 연결해 다시 시도하거나 SCRIPTURE_TEXTS로 성경 폴더를 지정하세요.',
  ],
  '没有设置 HANXING_SERVICE_ORIGIN，所以发布的程序没有账号功能。': [
    '沒有設定 HANXING_SERVICE_ORIGIN，所以發布的程式沒有帳號功能。',
    'HANXING_SERVICE_ORIGIN isn’t set, so the released program has no accounts.',
    'HANXING_SERVICE_ORIGIN이 설정되지 않아 배포된 프로그램에는 계정 기능이 없습니다.',
  ],
}

/**
 * Index into a row of `texts`, or undefined for Simplified Chinese, whose sentence is the key
 * itself and stands in no row. Under zh_TW the answer is 0, under ko 2, under zh_CN undefined, and
 * a language without texts, such as French, gets the English at 1.
 */
function column() {
  const { locale } = Intl.DateTimeFormat().resolvedOptions()
  // A locale often names no script. `maximize` adds the likely one, so that zh-TW becomes
  // zh-Hant-TW and zh-CN becomes zh-Hans-CN, and the next line can tell the two Chinese texts
  // apart by script alone.
  const { language, script } = new Intl.Locale(locale).maximize()
  if (language === 'zh') return script === 'Hant' ? 0 : undefined
  return language === 'ko' ? 2 : 1
}

/** On the error stream, where nothing waits for it but the user. */
export function say(source, value = '') {
  const chosen = column()
  // Compared with undefined, since 0 is a real column, that of Traditional Chinese. `source` must
  // match a key of `texts` to the letter: with a sentence that has no row, this line throws in
  // every language but Simplified Chinese, where the row isn't looked up and the slip stays
  // unseen.
  const text = chosen === undefined ? source : texts[source][chosen]
  // A text without {0} stays as it is, so callers with nothing to fill in leave `value` out. Only
  // the first {0} is filled.
  console.error(text.replace('{0}', value))
}

/** Says what the user must do first, and ends. */
export function stop(source) {
  say(source)
  // Ends the process at once with code 1, so nothing after a call of `stop` runs and callers need
  // no return. The sentence must come before it.
  process.exit(1)
}
