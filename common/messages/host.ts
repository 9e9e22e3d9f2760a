// Texts of the host: window titles, native dialogs, and what it refuses or fails to do.
import type { MessageRows } from '../message-rows.ts'

/**
 * Supplies the wording for what the host shows outside the pages, from menu entries and display
 * names to refusals about slide shows, conversion, bundles and accounts. Rows are keyed by the
 * Simplified Chinese text and hold Traditional Chinese, English and Korean by position, so
 * swapping two strings would show the wrong language without breaking the shape. Most rows stand
 * alone, but those about a missing library belong together: they state the problem, offer an empty
 * library, and lead into numbered steps for restoring a backup.
 */
export const hostMessages: MessageRows = {
  投影窗口: ['投影視窗', 'Output', '송출 화면'],
  提醒: ['提醒', 'Reminder', '알림'],
  关于岚光投影: ['關於岚光投影', 'About Velarion', 'Velarion 정보'],
  退出岚光投影: ['結束岚光投影', 'Quit Velarion', 'Velarion 종료'],
  撤销: ['復原', 'Undo', '실행 취소'],
  重做: ['重做', 'Redo', '다시 실행'],
  剪切: ['剪下', 'Cut', '잘라내기'],
  粘贴: ['貼上', 'Paste', '붙여넣기'],
  全选: ['全選', 'Select all', '모두 선택'],
  内建屏幕: ['內建螢幕', 'Built-in display', '내장 디스플레이'],
  外接屏幕: ['外接螢幕', 'External display', '외부 디스플레이'],
  位置: ['位置', 'Position', '위치'],
  无法打开本机资料库: ['無法開啟本機資料庫', 'Unable to open the local library', '로컬 자료실을 열 수 없음'],
  '原资料未删除，请检查资料目录权限或从备份恢复。': [
    '原資料未刪除，請檢查資料目錄權限或從備份還原。',
    'Your data has not been deleted. Check the permissions of the data folder, or restore a backup.',
    '기존 자료는 삭제되지 않았습니다. 자료 폴더의 권한을 확인하거나 백업에서 복원하세요.',
  ],
  '找不到本机资料库。': [
    '找不到本機資料庫。',
    'The library on this computer is missing.',
    '이 컴퓨터의 자료실을 찾을 수 없습니다.',
  ],
  '可以先用新的空白资料库继续。': [
    '可以先用新的空白資料庫繼續。',
    'You can go on for now with a new, empty one.',
    '우선 비어 있는 새 자료실로 계속할 수 있습니다.',
  ],
  '今天没有备份资料库。': [
    '今天沒有備份資料庫。',
    'The library has not been backed up today.',
    '오늘은 자료실이 백업되지 않았습니다.',
  ],
  '以前的备份都还在。恢复方法：': [
    '以前的備份都還在。還原方法：',
    'All earlier backups are still there. To restore one:',
    '이전 백업은 모두 남아 있습니다. 복원 방법:',
  ],
  '1. 退出程序。': ['1. 結束程式。', '1. Quit the program.', '1. 프로그램을 종료합니다.'],
  '2. 新建一个文件夹，把资料目录里名称以 library.sqlite 开头的文件都移进去。': [
    '2. 新增一個資料夾，把資料目錄裡名稱以 library.sqlite 開頭的檔案都移進去。',
    '2. Create a new folder, and move every file from the data folder whose name begins with library.sqlite into it.',
    '2. 새 폴더를 만들고 자료 폴더에서 이름이 library.sqlite로 시작하는 파일을 모두 옮깁니다.',
  ],
  '3. 把 backups 文件夹里最新的备份复制到资料目录，改名为 library.sqlite。': [
    '3. 把 backups 資料夾裡最新的備份複製到資料目錄，改名為 library.sqlite。',
    '3. Copy the newest backup from the “backups” folder into the data folder, and rename it library.sqlite.',
    '3. backups 폴더의 최신 백업을 자료 폴더로 복사하고 이름을 library.sqlite로 바꿉니다.',
  ],
  '4. 重新打开程序。': ['4. 重新開啟程式。', '4. Start the program again.', '4. 프로그램을 다시 시작합니다.'],
  最新的备份: ['最新的備份', 'Newest backup', '최신 백업'],
  资料目录: ['資料目錄', 'Data folder', '자료 폴더'],
  '无法写入所选位置，请重新选择。': [
    '無法寫入所選位置，請重新選擇。',
    'Nothing can be saved in this location. Choose another one.',
    '선택한 위치에 쓸 수 없습니다. 다른 위치를 선택하세요.',
  ],
  请选择可用或之前保存的屏幕: [
    '請選擇可用或之前儲存的螢幕',
    'Choose displays that are connected or were saved before',
    '연결되어 있거나 이전에 저장한 화면을 선택하세요',
  ],
  '这个投影屏幕尚未连接，请检查连接。': [
    '這個投影螢幕尚未連接，請檢查連線。',
    'This output display is not connected. Check the connection.',
    '이 송출 화면이 연결되어 있지 않습니다. 연결을 확인하세요.',
  ],
  '当前桌面无法把画面放到投影屏幕上。请安装 Xwayland，重新登录后再试。': [
    '目前的桌面無法把畫面放到投影螢幕上。請安裝 Xwayland，重新登入後再試。',
    "This desktop can't put the picture on an output display. Install Xwayland, sign in to the desktop again, and retry.",
    '이 데스크톱에서는 송출 화면에 화면을 띄울 수 없습니다. Xwayland를 설치하고 데스크톱에 다시 로그인한 뒤 재시도하세요.',
  ],
  '请先结束 PowerPoint 原生放映。': [
    '請先結束 PowerPoint 原生放映。',
    'End the PowerPoint slide show first.',
    '먼저 PowerPoint 슬라이드 쇼를 종료하세요.',
  ],
  '请先选择 PowerPoint 文件。': [
    '請先選擇 PowerPoint 檔案。',
    'Choose a PowerPoint file first.',
    '먼저 PowerPoint 파일을 선택하세요.',
  ],
  '原生放映需要 Windows 版 PowerPoint。': [
    '原生放映需要 Windows 版 PowerPoint。',
    'Showing slides in PowerPoint itself requires PowerPoint for Windows.',
    'PowerPoint에서 직접 슬라이드 쇼를 하려면 Windows용 PowerPoint가 필요합니다.',
  ],
  '无法控制 PowerPoint 放映，请检查 PowerPoint 是否已安装、文件是否可打开，并关闭弹出的提示。': [
    '無法控制 PowerPoint 放映，請檢查 PowerPoint 是否已安裝、檔案是否可開啟，並關閉彈出的提示。',
    'Unable to control the PowerPoint slide show. Check that PowerPoint is installed and the file opens, and close any prompts.',
    'PowerPoint 슬라이드 쇼를 제어할 수 없습니다. PowerPoint가 설치되어 있고 파일이 열리는지 확인한 뒤 열려 있는 알림 창을 닫으세요.',
  ],
  '请选择不超过 80 MB 的 PPT 或 PPTX 文件。': [
    '請選擇不超過 80 MB 的 PPT 或 PPTX 檔案。',
    'Choose a PPT or PPTX file of at most 80 MB.',
    '80 MB 이하의 PPT 또는 PPTX 파일을 선택하세요.',
  ],
  '不支持的转换格式。': ['不支援的轉換格式。', 'Unsupported conversion format.', '지원하지 않는 변환 형식입니다.'],
  '转换失败，请检查文件，或导出 PDF 后导入。': [
    '轉換失敗，請檢查檔案，或匯出 PDF 後匯入。',
    'Conversion failed. Check the file, or export it as PDF and import that.',
    '변환하지 못했습니다. 파일을 확인하거나 PDF로 내보낸 다음 가져오세요.',
  ],
  '无法将旧版 PPT 转为 PPTX。': [
    '無法將舊版 PPT 轉為 PPTX。',
    'Unable to convert the old PPT file to PPTX.',
    '이전 형식의 PPT를 PPTX로 변환할 수 없습니다.',
  ],
  '自动转换需要本机安装 LibreOffice（Windows 也可用 PowerPoint）。你也可以直接导入 PDF。': [
    '自動轉換需要本機安裝 LibreOffice（Windows 也可用 PowerPoint）。你也可以直接匯入 PDF。',
    'Converting needs LibreOffice on this computer (on Windows, PowerPoint will do too). You can also import a PDF.',
    '자동 변환에는 이 컴퓨터에 설치된 LibreOffice가 필요합니다(Windows에서는 PowerPoint도 가능). PDF를 직접 가져올 수도 있습니다.',
  ],
  '原生放映需要 Windows 桌面版和 Microsoft PowerPoint。': [
    '原生放映需要 Windows 桌面版和 Microsoft PowerPoint。',
    'Showing slides in PowerPoint itself requires the Windows version and Microsoft PowerPoint.',
    'PowerPoint에서 직접 슬라이드 쇼를 하려면 Windows 데스크톱 버전과 Microsoft PowerPoint가 필요합니다.',
  ],
  '请选择 PPT 或 PPTX 文件。': [
    '請選擇 PPT 或 PPTX 檔案。',
    'Choose a PPT or PPTX file.',
    'PPT 또는 PPTX 파일을 선택하세요.',
  ],
  '已有备播文件正在处理。': [
    '已有備播檔案正在處理。',
    'Another service bundle is being processed.',
    '다른 예배 묶음을 처리하고 있습니다.',
  ],
  整场备播: ['整場備播', 'Whole service', '전체 예배'],
  岚光整场备播包: ['岚光整場備播包', 'Velarion service bundle', 'Velarion 예배 묶음'],
  '无法读取在线背景。请联网后重试。': [
    '無法讀取線上背景。請連上網路後重試。',
    'Unable to load the online backgrounds. Connect to the internet and try again.',
    '온라인 배경을 불러올 수 없습니다. 인터넷에 연결한 후 다시 시도하세요.',
  ],
  '无法连接账号服务，请检查网络后重试。': [
    '無法連線帳號服務，請檢查網路後重試。',
    'Unable to reach the account service. Check your connection and try again.',
    '계정 서비스에 연결할 수 없습니다. 네트워크를 확인한 후 다시 시도하세요.',
  ],
  '此版本尚未配置账号服务。': [
    '此版本尚未設定帳號服務。',
    'No account service is set up for this version.',
    '이 버전에는 계정 서비스가 설정되어 있지 않습니다.',
  ],
  '请先登录账号。': ['請先登入帳號。', 'Sign in first.', '먼저 로그인하세요.'],
  使用手册: ['使用手冊', 'User guide', '사용 설명서'],
  下载反馈附件: ['下載回饋附件', 'Save feedback attachment', '문의 첨부 파일 저장'],
}
