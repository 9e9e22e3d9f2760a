// What a registration accepts. The service checks the same once more.

export const passwordLimit = 128
const usernameLimit = 32
const shortestPassword = 8

/** Letters without case, such as Chinese ones, and spaces belong to none. */
const characterKinds = [/\p{Lu}/u, /\p{Ll}/u, /\p{Nd}/u, /[\p{P}\p{S}]/u]

export type PasswordProblem = 'minimum' | 'maximum' | 'types'

export function registrationPasswordProblem(value: unknown): PasswordProblem | undefined {
  if (typeof value !== 'string') return 'minimum'
  if (value.length > passwordLimit) return 'maximum'
  if ([...value].length < shortestPassword) return 'minimum'
  return characterKinds.filter(kind => kind.test(value)).length < 2 ? 'types' : undefined
}

/** The name by which the service knows the user, or nothing when it can't be one. */
export function normalizeUsername(value: unknown): string | undefined {
  if (typeof value !== 'string' || value.length > usernameLimit) return undefined
  const name = value.trim().normalize('NFKC').toLowerCase()
  return name.length <= usernameLimit && /^[\p{L}\p{N}_-]{2,32}$/u.test(name) ? name : undefined
}

/** The digits of what was typed or pasted, at most six. */
export const normalizeVerificationCode = (text: string): string =>
  text
    .normalize('NFKC')
    .replace(/[^0-9]/g, '')
    .slice(0, 6)
