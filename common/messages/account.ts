// Texts of the account menu, the sign-in and the profile.
import type { MessageRows } from '../message-rows.ts'

/**
 * Gives the account screens their words in the three languages that have a column, keyed by the
 * very text that the program asks for. `translate` takes the entry at the language's `column`: for
 * `登录已过期，请重新登录。` in English, column 1, it returns "Your sign-in has expired. Sign in again.",
 * while simplified Chinese has no column and shows the key itself. The order within a row is
 * therefore fixed: traditional Chinese, English, Korean. A key has to match its caller down to the
 * full stop, or the lookup misses and the Chinese text comes back. Reword both together.
 */
export const accountMessages: MessageRows = {
  // Menu
  我的: ['我的', 'Account', '내 계정'],
  我的账号: ['我的帳號', 'My account', '내 계정'],
  离线: ['離線', 'Offline', '오프라인'],
  账号信息: ['帳號資訊', 'Account details', '계정 정보'],
  登录或注册: ['登入或註冊', 'Sign in or register', '로그인 또는 가입'],
  退出账号: ['登出帳號', 'Sign out', '로그아웃'],
  '正在校验登录和账号权限…': ['正在驗證登入和帳號權限…', 'Checking your sign-in…', '로그인과 계정 권한을 확인하는 중…'],

  // Personal center
  个人中心: ['個人中心', 'Account', '내 계정'],
  '正在读取账号状态…': ['正在讀取帳號狀態…', 'Loading your account…', '계정 상태를 불러오는 중…'],
  重新读取: ['重新讀取', 'Reload', '다시 불러오기'],
  暂时无法查看账号: ['暫時無法檢視帳號', 'Your account cannot be shown right now', '지금은 계정을 볼 수 없음'],
  '请联网后重新连接账号服务。': [
    '請連上網路後重新連線帳號服務。',
    'Connect to the internet, then reconnect to the account service.',
    '인터넷에 연결한 후 계정 서비스에 다시 연결하세요.',
  ],
  重试连接: ['重試連線', 'Reconnect', '다시 연결'],
  退出本机账号: ['登出本機帳號', 'Sign out on this computer', '이 컴퓨터에서 로그아웃'],
  '已退出账号。': ['已登出帳號。', 'You have signed out.', '로그아웃했습니다.'],
  修改密码: ['修改密碼', 'Change password', '비밀번호 변경'],
  当前密码: ['目前密碼', 'Current password', '현재 비밀번호'],
  新密码: ['新密碼', 'New password', '새 비밀번호'],
  确认新密码: ['確認新密碼', 'New password again', '새 비밀번호 확인'],
  '密码长度需为 12–128 字符。更新后需重新登录。': [
    '密碼長度需為 12–128 個字元。更新後需重新登入。',
    'Use 12 to 128 characters. You will have to sign in again afterwards.',
    '비밀번호는 12~128자여야 합니다. 변경한 후 다시 로그인해야 합니다.',
  ],
  更新密码: ['更新密碼', 'Update password', '비밀번호 변경하기'],
  '两次输入的新密码不一致。': [
    '兩次輸入的新密碼不一致。',
    'The two new passwords are different.',
    '새 비밀번호가 서로 다릅니다.',
  ],
  '密码已修改，请使用新密码登录。': [
    '密碼已修改，請使用新密碼登入。',
    'Your password has been changed. Sign in with the new one.',
    '비밀번호가 변경되었습니다. 새 비밀번호로 로그인하세요.',
  ],

  // What the host refuses or fails to do
  '系统安全存储不可用，请解锁系统钥匙串后重试。': [
    '系統安全儲存不可用，請解鎖系統鑰匙圈後重試。',
    'The secure storage of the system is unavailable. Unlock the system keyring and try again.',
    '시스템의 보안 저장소를 사용할 수 없습니다. 시스템 키링의 잠금을 해제한 후 다시 시도하세요.',
  ],
  '账号服务暂时不可用，请稍后重试。': [
    '帳號服務暫時不可用，請稍後重試。',
    'The account service is temporarily unavailable. Try again later.',
    '계정 서비스를 일시적으로 사용할 수 없습니다. 잠시 후 다시 시도하세요.',
  ],
  '账号操作失败，请稍后重试。': [
    '帳號操作失敗，請稍後重試。',
    'The account operation failed. Try again later.',
    '계정 작업에 실패했습니다. 잠시 후 다시 시도하세요.',
  ],
  '账号服务未返回有效的登录凭证。': [
    '帳號服務未傳回有效的登入憑證。',
    'The account service did not return a valid sign-in.',
    '계정 서비스가 유효한 로그인 정보를 보내지 않았습니다.',
  ],
  '请更新账号服务后重试。': [
    '請更新帳號服務後重試。',
    'The account service has to be updated first. Try again afterwards.',
    '계정 서비스를 업데이트한 후 다시 시도하세요.',
  ],
  '请使用机构账号登录，运营账号请到管理后台。': [
    '請使用機構帳號登入，營運帳號請到管理後台。',
    'Sign in with the account of your church. Support staff use the administration site.',
    '교회 계정으로 로그인하세요. 운영자 계정은 관리 사이트에서 사용합니다.',
  ],
  '登录已过期，请重新登录。': [
    '登入已過期，請重新登入。',
    'Your sign-in has expired. Sign in again.',
    '로그인이 만료되었습니다. 다시 로그인하세요.',
  ],
  '登录账号已切换，请重新操作。': [
    '登入帳號已切換，請重新操作。',
    'Another account has signed in. Try again.',
    '로그인한 계정이 바뀌었습니다. 다시 시도하세요.',
  ],
  '无法下载此反馈附件。': [
    '無法下載此回饋附件。',
    'This feedback attachment cannot be downloaded.',
    '이 문의의 첨부 파일을 다운로드할 수 없습니다.',
  ],
  '文件传输中断，请重试。': [
    '檔案傳輸中斷，請重試。',
    'The file transfer was interrupted. Try again.',
    '파일 전송이 중단되었습니다. 다시 시도하세요.',
  ],
  '文件传输失败，请重试。': [
    '檔案傳輸失敗，請重試。',
    'The file transfer failed. Try again.',
    '파일을 전송하지 못했습니다. 다시 시도하세요.',
  ],
  '素材传输中断，重新操作可继续。': [
    '素材傳輸中斷，重新操作可繼續。',
    'The transfer was interrupted. Start it again to continue.',
    '전송이 중단되었습니다. 다시 실행하면 이어서 진행합니다.',
  ],
  '下载的素材分块大小无效。': [
    '下載的素材分塊大小無效。',
    'A downloaded file part has an invalid size.',
    '다운로드한 파일 조각의 크기가 잘못되었습니다.',
  ],
}
