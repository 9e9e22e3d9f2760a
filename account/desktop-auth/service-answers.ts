// What the service's answers mean to the sign-in screens, which know them by their words.

/** Answers about one field of a form. */
export const fieldAnswers: Readonly<Record<string, 'username' | 'email'>> = {
  '该用户名已被使用。': 'username',
  '该邮箱已注册。': 'email',
  '请输入有效的邮箱。': 'email',
  '请填写有效的邮箱。': 'email',
}

export const wrongCredentials: readonly string[] = ['用户名、邮箱或密码有误。', '邮箱或密码有误。']

export const wrongCode: readonly string[] = ['验证码不正确，请重试。', '请输入 6 位邮箱验证码。']

/** Only a new registration helps. */
export const requestExpired = '验证请求已失效，请重新注册。'

/** Only a new code helps. */
export const tooManyTries = '验证码尝试次数过多，请重新发送。'

export const tooEarly = '请等待 60 秒后再发送验证码。'

/** The account menu's own notice; it comes in the console's language. */
export const passwordChanged = '密码已修改，请使用新密码登录。'
