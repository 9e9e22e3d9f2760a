// Texts of the help-and-feedback page.
import type { MessageRows } from '../message-rows.ts'

/**
 * Holds the wording of the help desk, from the ticket list to the editor, keyed by the Simplified
 * Chinese text with Traditional Chinese, English and Korean after it. The attachment limits stand
 * in two rows, the hint under the form and the message about too many or too large files, so a new
 * limit must change keys and translations in both. Two files of 3 MB already reach the total of 6
 * MB, though three files are allowed. The accepted file types are also repeated, in the hint and
 * in the refusal. Inserted pictures have a narrower rule, PNG and JPEG.
 */
export const supportMessages: MessageRows = {
  // Page
  帮助与反馈: ['說明與回饋', 'Help desk', '도움말 및 문의'],
  '帮助与反馈，{0} 条反馈有新回复': [
    '說明與回饋，{0} 則回饋有新回覆',
    'Help desk, tickets with new replies: {0}',
    '도움말 및 문의, 새 답변이 있는 문의 {0}개',
  ],
  问岚光助手: ['詢問岚光助手', 'Ask the assistant', '도우미에게 묻기'],
  刷新: ['重新整理', 'Refresh', '새로 고침'],
  新建反馈: ['新增回饋', 'New ticket', '새 문의'],
  我的反馈: ['我的回饋', 'My tickets', '내 문의'],
  加载更多: ['載入更多', 'Load more', '더 불러오기'],
  '正在读取反馈…': ['正在讀取回饋…', 'Loading…', '불러오는 중…'],
  登录后提交反馈: ['登入後提交回饋', 'Sign in to write to us', '로그인 후 문의하세요'],
  '登录账号即可提交问题、上传附件和查看回复。': [
    '登入帳號即可提交問題、上傳附件及查看回覆。',
    'With an account you can ask questions, send files and read the replies.',
    '로그인하면 질문을 보내고 파일을 첨부하고 답변을 볼 수 있습니다.',
  ],
  登录: ['登入', 'Sign in', '로그인'],
  暂时无法读取反馈: ['暫時無法讀取回饋', 'Your tickets cannot be loaded', '문의를 불러올 수 없음'],
  '请检查网络后重试。': [
    '請檢查網路後重試。',
    'Check your connection and try again.',
    '네트워크를 확인한 후 다시 시도하세요.',
  ],
  选择一条反馈: ['選擇一則回饋', 'Choose a ticket', '문의를 선택하세요'],
  '打开反馈可查看处理进度和回复。': [
    '開啟回饋可查看處理進度與回覆。',
    'Open a ticket to see its progress and our replies.',
    '처리 상황과 답변을 볼 수 있습니다.',
  ],
  还没有反馈: ['還沒有回饋', 'No tickets yet', '아직 문의가 없음'],
  '遇到问题时，可在这里提交反馈并查看回复。': [
    '遇到問題時，可在這裡提交回饋並查看回覆。',
    'When something goes wrong, tell us here. The replies arrive here, too.',
    '문제가 생기면 여기에서 문의하고 답변을 확인하세요.',
  ],
  '帮助与反馈中有尚未发送的内容，请先发送或清空，再切换语言。': [
    '說明與回饋中有尚未傳送的內容，請先傳送或清空，再切換語言。',
    'A ticket or reply in the help desk has not been sent. Send or clear it before you change the language.',
    '도움말 및 문의에 보내지 않은 내용이 있습니다. 보내거나 지운 후 언어를 바꾸세요.',
  ],

  // Ticket
  待处理: ['待處理', 'Open', '처리 대기'],
  等你补充: ['等你補充', 'Waiting for you', '추가 정보 필요'],
  已解决: ['已解決', 'Solved', '해결됨'],
  新回复: ['新回覆', 'New reply', '새 답변'],
  回复记录: ['回覆記錄', 'Conversation', '대화 기록'],
  支持团队: ['支援團隊', 'Support team', '지원팀'],
  你: ['你', 'You', '나'],
  '下载附件 {0}': ['下載附件 {0}', 'Download {0}', '첨부 파일 {0} 다운로드'],

  // Form
  问题类型: ['問題類型', 'Topic', '문의 유형'],
  投屏与显示: ['投影與顯示', 'Output and displays', '송출 및 화면'],
  幻灯片与编辑: ['投影片與編輯', 'Slides and editing', '슬라이드 및 편집'],
  账号与授权: ['帳號與授權', 'Account', '계정 및 라이선스'],
  其他问题: ['其他問題', 'Something else', '기타'],
  问题说明: ['問題說明', 'Description', '설명'],
  '请描述你做了什么、预期结果和实际发生的情况。': [
    '請描述你做了什麼、預期結果和實際發生的情況。',
    'What did you do, what did you expect, and what happened?',
    '무엇을 했는지, 어떤 결과를 기대했는지, 실제로 어떻게 되었는지 적으세요.',
  ],
  补充说明: ['補充說明', 'Reply', '추가 설명'],
  输入想补充的内容: ['輸入想補充的內容', 'Write your reply', '추가할 내용을 입력하세요'],
  '可粘贴截图或添加 PNG、JPEG、PDF、TXT、LOG 文件。最多 3 个，每个不超过 3 MB，合计不超过 6 MB。': [
    '可貼上截圖或新增 PNG、JPEG、PDF、TXT、LOG 檔案。最多 3 個，每個不超過 3 MB，合計不超過 6 MB。',
    'Paste screenshots or add PNG, JPEG, PDF, TXT and LOG files: up to 3, each up to 3 MB, together up to 6 MB.',
    '스크린샷을 붙여넣거나 PNG, JPEG, PDF, TXT, LOG 파일을 추가하세요. 최대 3개, 각각 3 MB, 합계 6 MB까지입니다.',
  ],
  '附件上传暂不可用，可先发送文字。': [
    '附件上傳暫時無法使用，可先傳送文字。',
    'Files cannot be sent at the moment. You can still send text.',
    '지금은 파일을 첨부할 수 없습니다. 텍스트는 보낼 수 있습니다.',
  ],
  '请填写标题和问题说明，或输入回复内容。': [
    '請填寫標題和問題說明，或輸入回覆內容。',
    'Fill in the title and the description, or write a reply.',
    '제목과 설명을 입력하거나 답변 내용을 입력하세요.',
  ],
  提交反馈: ['提交回饋', 'Send ticket', '문의 보내기'],
  发送回复: ['傳送回覆', 'Send reply', '답변 보내기'],
  '正在发送反馈…': ['正在傳送回饋…', 'Sending…', '보내는 중…'],
  '已发送。': ['已傳送。', 'Sent.', '보냈습니다.'],

  // Editor
  文本格式: ['文字格式', 'Text format', '텍스트 서식'],
  加粗: ['粗體', 'Bold', '굵게'],
  斜体: ['斜體', 'Italic', '기울임꼴'],
  插入图片: ['插入圖片', 'Insert picture', '그림 삽입'],
  添加附件: ['新增附件', 'Attach file', '파일 첨부'],
  待发送的附件: ['待傳送的附件', 'Attached files', '첨부할 파일'],
  '移除附件 {0}': ['移除附件 {0}', 'Remove {0}', '첨부 파일 {0} 제거'],
  '图片仅支持 PNG 和 JPEG。': [
    '圖片僅支援 PNG 和 JPEG。',
    'Pictures must be PNG or JPEG files.',
    '그림은 PNG와 JPEG만 지원합니다.',
  ],
  '仅支持 PNG、JPEG、PDF、TXT 和 LOG 附件。': [
    '僅支援 PNG、JPEG、PDF、TXT 和 LOG 附件。',
    'Only PNG, JPEG, PDF, TXT and LOG files can be attached.',
    '첨부 파일은 PNG, JPEG, PDF, TXT, LOG만 지원합니다.',
  ],
  '上传最多 3 个附件，每个不超过 3 MB，合计不超过 6 MB。': [
    '最多上傳 3 個附件，每個不超過 3 MB，合計不超過 6 MB。',
    'Send up to 3 files, each up to 3 MB, together up to 6 MB.',
    '파일은 최대 3개, 각각 3 MB, 합계 6 MB까지 보낼 수 있습니다.',
  ],
}
