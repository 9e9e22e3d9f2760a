// The words of the sign-in screens, which choose their language by themselves.
import type { Language } from '../../common/i18n.ts'
import { messages } from '../../common/i18n-messages.ts'
import type { PasswordProblem } from './rules.ts'
import { english } from './texts/en.ts'
import { korean } from './texts/ko.ts'
import { simplifiedChinese } from './texts/zh-CN.ts'
import { traditionalChinese } from './texts/zh-TW.ts'

export interface AuthMessages {
  /** Of the picker. */
  language: string
  titles: Record<'register' | 'forgot' | 'sent' | 'verify', string>
  descriptions: Partial<Record<string, string>>
  identifier: string
  identifierRequired: string
  username: string
  usernameRequired: string
  usernameHint: string
  email: string
  registeredEmail: string
  emailRequired: string
  emailInvalid: string
  password: string
  passwordRequired: string
  registrationPasswordHint: string
  registrationPasswordErrors: Record<PasswordProblem, string>
  remember: string
  forgot: string
  login: string
  signing: string
  register: string
  sendCode: string
  hasAccount: string
  goLogin: string
  send: string
  sending: string
  backLogin: string
  sent: string
  verifyPrompt: string
  verifyHint: string
  verificationCode: string
  verificationCodeInvalid: string
  verifyAndRegister: string
  verifying: string
  resendCode: string
  /** With the seconds in place of `{seconds}`. */
  resendIn: string
  codeResent: string
  changeRegistration: string
  /** Of the language in the message table; simplified Chinese stands there as it is. */
  column?: 0 | 1 | 2
  /** For an answer that the table lacks. */
  unknownError?: string
}

export const authMessages: Readonly<Record<Language, AuthMessages>> = {
  'zh-CN': simplifiedChinese,
  'zh-TW': traditionalChinese,
  ko: korean,
  en: english,
}

export const desktopAuthTexts: Readonly<Record<Language, { loginTitle: string; sessionExpired: string }>> = {
  'zh-CN': { loginTitle: '登录岚光投影', sessionExpired: '登录已过期，请重新登录。' },
  'zh-TW': { loginTitle: '登入岚光投影', sessionExpired: '登入已過期，請重新登入。' },
  ko: { loginTitle: 'Velarion 로그인', sessionExpired: '로그인이 만료되었습니다. 다시 로그인하세요.' },
  en: { loginTitle: 'Sign in to Velarion', sessionExpired: 'Your sign-in has expired. Sign in again.' },
}

/** What the service or the program says against it, in the words of a language. */
export function authMessage({ column, unknownError = '' }: AuthMessages, message: string): string {
  if (column === undefined) return message
  return (Object.hasOwn(messages, message) && messages[message]?.[column]) || unknownError
}
