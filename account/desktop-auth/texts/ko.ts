// The sign-in in Korean.
import type { AuthMessages } from '../texts.ts'

/**
 * The same limits as in the English hint, 2 to 32. Nothing ties the two texts together, so a new
 * limit has to be written in each language.
 */
const usernameHint = '2~32자. 문자, 한자, 숫자, 밑줄, 하이픈을 사용할 수 있습니다.'
/**
 * Stands for an empty code field as well as for a malformed one, because the field has a single
 * message for both.
 */
const verificationCodeInvalid = '이메일로 받은 6자리 인증 코드를 입력하세요.'
/**
 * The keys name the failed rule and have to stay the same in each language; the wording is free.
 */
const registrationPasswordErrors = {
  minimum: '비밀번호는 8자 이상이어야 합니다.',
  maximum: '비밀번호가 너무 깁니다. 줄인 후 다시 시도하세요.',
  types: '비밀번호에는 대문자, 소문자, 숫자, 기호 중 두 가지 이상이 있어야 합니다.',
}

/**
 * `resendIn` begins with its placeholder, because Korean puts the number first: 42 gives "42초 후 다시
 * 보내기 가능". `verifyPrompt` ends with a colon, since the address is drawn directly after it on the
 * same line.
 */
export const korean: AuthMessages = {
  language: '인터페이스 언어',
  titles: {
    register: '계정 만들기',
    forgot: '비밀번호 찾기',
    sent: '재설정 메일을 확인하세요',
    verify: '이메일 인증',
  },
  descriptions: {
    register: '계정 정보를 입력하면 인증 코드를 이메일로 보내드립니다.',
    forgot: '가입한 이메일을 입력하면 비밀번호 재설정 링크를 보내드립니다.',
  },
  identifier: '사용자 이름 또는 이메일',
  identifierRequired: '사용자 이름 또는 이메일을 입력하세요.',
  username: '사용자 이름',
  usernameRequired: '사용자 이름을 입력하세요.',
  usernameHint,
  email: '이메일',
  registeredEmail: '가입한 이메일',
  emailRequired: '이메일을 입력하세요.',
  emailInvalid: '올바른 이메일 주소를 입력하세요.',
  password: '비밀번호',
  passwordRequired: '비밀번호를 입력하세요.',
  registrationPasswordHint: '8자 이상, 대문자, 소문자, 숫자, 기호 중 두 가지 이상을 포함하세요.',
  registrationPasswordErrors,
  remember: '로그인 계정 저장',
  forgot: '비밀번호 찾기',
  login: '로그인',
  signing: '로그인 중…',
  register: '새 계정 만들기',
  sendCode: '인증 코드 보내기',
  hasAccount: '이미 계정이 있나요?',
  goLogin: '로그인',
  send: '재설정 메일 보내기',
  sending: '보내는 중…',
  backLogin: '로그인으로 돌아가기',
  sent: '가입된 이메일이라면 받은편지함과 스팸함을 확인하세요.',
  verifyPrompt: '인증 코드를 보낸 주소:',
  verifyHint: '이메일에 있는 6자리 코드를 입력하세요. 10분 동안 유효합니다.',
  verificationCode: '이메일 인증 코드',
  verificationCodeInvalid,
  verifyAndRegister: '인증하고 가입하기',
  verifying: '인증 중…',
  resendCode: '인증 코드 다시 보내기',
  resendIn: '{seconds}초 후 다시 보내기 가능',
  codeResent: '새 인증 코드를 보냈습니다. 가장 최근에 받은 메일의 코드를 사용하세요.',
  changeRegistration: '정보 수정하기',
  column: 2,
  unknownError: '문제가 발생했습니다. 다시 시도하세요.',
}
