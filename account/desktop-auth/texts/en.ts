// The sign-in in English.
import type { AuthMessages } from '../texts.ts'

/**
 * A text only tells the rule and checks nothing. Changing the range here changes what the operator
 * reads, not which names are accepted, so the two have to be changed together.
 */
const usernameHint = '2–32 characters: letters, Chinese characters, numbers, underscores and hyphens.'
/**
 * The code field of RegistrationVerification shows this one text both when it is empty and when it
 * doesn't hold exactly six digits, so the wording has to suit both cases.
 */
const verificationCodeInvalid = 'Enter the 6-digit code from the email.'
/**
 * One text for each way a new password can fail. By these texts "abcdefg" is too short, "abcdefgh"
 * is long enough but has one kind of character, and "abcdefg1" meets the minimum and the two
 * kinds.
 */
const registrationPasswordErrors = {
  minimum: 'The password needs at least 8 characters.',
  maximum: 'The password is too long. Shorten it and try again.',
  types: 'The password needs at least two of: uppercase letters, lowercase letters, numbers, symbols.',
}

/**
 * The type makes the compiler report a key that is absent or misspelt, but it can't look inside a
 * text. `resendIn` has to keep `{seconds}` exactly as written: the verification step replaces that
 * piece, so 42 gives "New code in 42 s". Without it the countdown would show no number.
 */
export const english: AuthMessages = {
  language: 'Interface language',
  titles: {
    register: 'Create an account',
    forgot: 'Reset your password',
    sent: 'Check your email',
    verify: 'Verify your email',
  },
  descriptions: {
    register: 'Fill in your account details, and we will email you a verification code.',
    forgot: 'Enter the email of your account, and we will send you a link to reset the password.',
  },
  identifier: 'Username or email',
  identifierRequired: 'Enter your username or email.',
  username: 'Username',
  usernameRequired: 'Enter a username.',
  usernameHint,
  email: 'Email',
  registeredEmail: 'Email of your account',
  emailRequired: 'Enter an email address.',
  emailInvalid: 'Enter a valid email address.',
  password: 'Password',
  passwordRequired: 'Enter a password.',
  registrationPasswordHint:
    'At least 8 characters, with at least two of: uppercase letters, lowercase letters, numbers, symbols.',
  registrationPasswordErrors,
  remember: 'Remember my username',
  forgot: 'Forgot password?',
  login: 'Sign in',
  signing: 'Signing in…',
  register: 'Create a new account',
  sendCode: 'Send code',
  hasAccount: 'Already have an account?',
  goLogin: 'Sign in',
  send: 'Send reset email',
  sending: 'Sending…',
  backLogin: 'Back to sign-in',
  sent: 'If the address has an account, check your inbox and spam folder.',
  verifyPrompt: 'We sent a code to',
  verifyHint: 'Enter the 6-digit code from the email. It is valid for 10 minutes.',
  verificationCode: 'Verification code',
  verificationCodeInvalid,
  verifyAndRegister: 'Verify and create account',
  verifying: 'Verifying…',
  resendCode: 'Send a new code',
  resendIn: 'New code in {seconds} s',
  codeResent: 'A new code has been sent. Use the one from the latest email.',
  changeRegistration: 'Change details',
  column: 1,
  unknownError: 'Something went wrong. Please try again.',
}
