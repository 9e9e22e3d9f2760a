// What the account service answers, which speaks simplified Chinese.
import type { MessageRows } from '../message-rows.ts'

/**
 * Turns the service's replies into traditional Chinese, English and Korean, using the reply itself
 * as the key. Because the key is text from outside the program, it has to match character for
 * character, including the full stop and the en dash in 2–32. That is why near doubles such as
 * 请输入有效的邮箱。 and 请填写有效的邮箱。 each have a row although their translations in English and Korean are
 * identical. Numbers such as 60 seconds, 6 digits or 12–128 characters are part of the keys, not
 * placeholders, so a reply with another number needs a row of its own.
 */
export const serviceAnswerMessages: MessageRows = {
  '用户名、邮箱或密码有误。': [
    '使用者名稱、電子郵件或密碼有誤。',
    'Wrong username, email or password.',
    '사용자 이름, 이메일 또는 비밀번호가 잘못되었습니다.',
  ],
  '该邮箱已注册。': ['此電子郵件已註冊。', 'This email address already has an account.', '이미 가입된 이메일입니다.'],
  '该用户名已被使用。': [
    '此使用者名稱已被使用。',
    'This username is already taken.',
    '이미 사용 중인 사용자 이름입니다.',
  ],
  '请输入有效的邮箱。': ['請輸入有效的電子郵件。', 'Enter a valid email address.', '올바른 이메일을 입력하세요.'],
  '请填写有效的邮箱。': ['請填寫有效的電子郵件。', 'Enter a valid email address.', '올바른 이메일을 입력하세요.'],
  '用户名需为 2–32 个字符，可使用字母、汉字、数字、下划线和短横线。': [
    '使用者名稱需為 2–32 個字元，可使用字母、漢字、數字、底線和連字號。',
    '2–32 characters: letters, Chinese characters, numbers, underscores and hyphens.',
    '2~32자. 문자, 한자, 숫자, 밑줄, 하이픈을 사용할 수 있습니다.',
  ],
  '邮箱验证暂不可用，请稍后再试。': [
    '電子郵件驗證暫時無法使用，請稍後再試。',
    'Email verification is unavailable at the moment. Try again later.',
    '지금은 이메일 인증을 사용할 수 없습니다. 잠시 후 다시 시도하세요.',
  ],
  '验证码发送失败，请检查邮箱地址后重试。': [
    '驗證碼傳送失敗，請檢查電子郵件地址後重試。',
    'The code could not be sent. Check the email address and try again.',
    '인증 코드를 보내지 못했습니다. 이메일 주소를 확인하고 다시 시도하세요.',
  ],
  '请等待 60 秒后再发送验证码。': [
    '請等待 60 秒後再傳送驗證碼。',
    'Wait 60 seconds before you ask for another code.',
    '60초 후에 인증 코드를 다시 요청하세요.',
  ],
  '验证请求已失效，请重新注册。': [
    '驗證請求已失效，請重新註冊。',
    'This verification has expired. Register again.',
    '인증 요청이 만료되었습니다. 다시 가입하세요.',
  ],
  '请输入 6 位邮箱验证码。': [
    '請輸入 6 位數電子郵件驗證碼。',
    'Enter the 6-digit code from the email.',
    '이메일로 받은 6자리 인증 코드를 입력하세요.',
  ],
  '验证码尝试次数过多，请重新发送。': [
    '驗證碼嘗試次數過多，請重新傳送。',
    'Too many attempts. Ask for a new code.',
    '인증 시도 횟수가 너무 많습니다. 코드를 다시 요청하세요.',
  ],
  '验证码不正确，请重试。': [
    '驗證碼不正確，請重試。',
    'The code is not correct. Try again.',
    '인증 코드가 올바르지 않습니다. 다시 시도하세요.',
  ],
  '当前密码有误。': ['目前密碼有誤。', 'The current password is wrong.', '현재 비밀번호가 잘못되었습니다.'],
  '重置链接已失效，请重新申请。': [
    '重設連結已失效，請重新申請。',
    'This reset link has expired. Ask for a new one.',
    '재설정 링크가 만료되었습니다. 다시 요청하세요.',
  ],
  '密码至少需要 8 个字符。': [
    '密碼至少需要 8 個字元。',
    'The password needs at least 8 characters.',
    '비밀번호는 8자 이상이어야 합니다.',
  ],
  '密码过长，请缩短后再试。': [
    '密碼過長，請縮短後再試。',
    'The password is too long. Shorten it and try again.',
    '비밀번호가 너무 깁니다. 줄인 후 다시 시도하세요.',
  ],
  '密码需包含大写字母、小写字母、数字、符号中的至少两种。': [
    '密碼需包含大寫字母、小寫字母、數字、符號中的至少兩種。',
    'The password needs at least two of: uppercase letters, lowercase letters, numbers, symbols.',
    '비밀번호에는 대문자, 소문자, 숫자, 기호 중 두 가지 이상이 있어야 합니다.',
  ],
  '密码长度需为 12–128 字符。': [
    '密碼長度需為 12–128 個字元。',
    'The password must have 12 to 128 characters.',
    '비밀번호는 12~128자여야 합니다.',
  ],
  '邮箱或密码有误。': ['電子郵件或密碼有誤。', 'Wrong email or password.', '이메일 또는 비밀번호가 잘못되었습니다.'],
  '云端空间不足，请删除不需要的云端文件后重试。': [
    '雲端空間不足，請刪除不需要的雲端檔案後重試。',
    'The cloud is full. Delete cloud files that you no longer need, then try again.',
    '클라우드 공간이 부족합니다. 필요 없는 클라우드 파일을 삭제한 후 다시 시도하세요.',
  ],
}
