// Texts of the host: window titles, native dialogs, and what it refuses or fails to do.
import type { MessageRows } from '../message-rows.ts'

export const hostMessages: MessageRows = {
  投影窗口: ['投影窗口', 'Output', '송출 화면'],
  提醒: ['提醒', 'Reminder', '알림'],
  内建屏幕: ['內建螢幕', 'Built-in display', '내장 디스플레이'],
  外接屏幕: ['外接螢幕', 'External display', '외부 디스플레이'],
  位置: ['位置', 'Position', '위치'],
  无法打开本机资料库: ['無法開啟本機資料庫', 'Unable to open the local library', '로컬 자료실을 열 수 없음'],
  '原资料未删除，请检查资料目录权限或从备份恢复。': [
    '原資料未刪除，請檢查資料目錄權限或從備份還原。',
    'Your data has not been deleted. Check the permissions of the data folder, or restore a backup.',
    '기존 자료는 삭제되지 않았습니다. 자료 폴더의 권한을 확인하거나 백업에서 복원하세요.',
  ],
  '无效的设置请求。': ['無效的設定請求。', 'Invalid settings request.', '잘못된 설정 요청입니다.'],
  请选择可用或之前保存的屏幕: [
    '請選擇可用或之前儲存的螢幕',
    'Choose displays that are connected or were saved before',
    '연결되어 있거나 이전에 저장한 디스플레이를 선택하세요',
  ],
  '无效的屏幕用途。': ['無效的螢幕用途。', 'Invalid display role.', '잘못된 디스플레이 용도입니다.'],
  '这个投影屏幕尚未连接，请检查连接。': [
    '這個投影螢幕尚未連接，請檢查連線。',
    'This output display is not connected. Check the connection.',
    '이 송출 디스플레이가 연결되어 있지 않습니다. 연결을 확인하세요.',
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
    '80MB 이하의 PPT 또는 PPTX 파일을 선택하세요.',
  ],
  '不支持的转换格式。': ['不支援的轉換格式。', 'Unsupported conversion format.', '지원하지 않는 변환 형식입니다.'],
  '转换失败，请检查文件，或导出 PDF 后导入。': [
    '轉換失敗，請檢查檔案，或匯出 PDF 後匯入。',
    'Conversion failed. Check the file, or export it as PDF and import that.',
    '변환하지 못했습니다. 파일을 확인하거나 PDF로 내보낸 다음 가져오세요.',
  ],
  '无效的备播请求。': ['無效的備播請求。', 'Invalid service bundle request.', '잘못된 예배 묶음 요청입니다.'],
  '无效的备播操作。': ['無效的備播操作。', 'Invalid service bundle operation.', '잘못된 예배 묶음 작업입니다.'],
  '已有备播文件正在处理。': [
    '已有備播檔案正在處理。',
    'Another service bundle is being processed.',
    '다른 예배 묶음을 처리하고 있습니다.',
  ],
  '无效的本场流程。': ['無效的本場流程。', 'Invalid service flow.', '잘못된 예배 순서입니다.'],
  '此版本还不能读取备播包。': [
    '此版本還不能讀取備播包。',
    'This version cannot read service bundles yet.',
    '이 버전은 아직 예배 묶음을 읽을 수 없습니다.',
  ],
  整场备播: ['整場備播', 'Whole service', '전체 예배'],
  岚光整场备播包: ['岚光整場備播包', 'Velarion service bundle', 'Velarion 예배 묶음'],
  '无效的背景请求。': ['無效的背景請求。', 'Invalid background request.', '잘못된 배경 요청입니다.'],
  '无效的背景操作。': ['無效的背景操作。', 'Invalid background operation.', '잘못된 배경 작업입니다.'],
  '无法读取在线背景。请联网后重试。': [
    '無法讀取線上背景。請連上網路後重試。',
    'Unable to load the online backgrounds. Connect to the internet and try again.',
    '온라인 배경을 불러올 수 없습니다. 인터넷에 연결한 후 다시 시도하세요.',
  ],
  '无效的授权请求。': ['無效的授權請求。', 'Invalid account request.', '잘못된 계정 요청입니다.'],
  '无效的授权操作。': ['無效的授權操作。', 'Invalid account operation.', '잘못된 계정 작업입니다.'],
  '无法连接账号服务，请检查网络后重试。': [
    '無法連線帳號服務，請檢查網路後重試。',
    'Unable to reach the account service. Check your connection and try again.',
    '계정 서비스에 연결할 수 없습니다. 네트워크를 확인한 후 다시 시도하세요.',
  ],
  '请先登录账号。': ['請先登入帳號。', 'Sign in first.', '먼저 로그인하세요.'],
  '无效的文档请求。': ['無效的文件請求。', 'Invalid document request.', '잘못된 문서 요청입니다.'],
  '无效的资料库请求。': ['無效的資料庫請求。', 'Invalid file library request.', '잘못된 파일 보관함 요청입니다.'],
  '无效的反馈请求。': ['無效的回饋請求。', 'Invalid feedback request.', '잘못된 의견 요청입니다.'],
  使用手册: ['使用手冊', 'User guide', '사용 설명서'],
  下载反馈附件: ['下載回饋附件', 'Save feedback attachment', '의견 첨부 파일 저장'],
}
