// The failures of the account service's client.

/** Carries the service's status: 0 when it could not be reached, none when it was not asked. */
export class AccountError extends Error {
  readonly status: number | undefined
  constructor(message: string, status?: number) {
    super(message)
    this.status = status
  }
}

export const unreachable = (): AccountError => new AccountError('无法连接账号服务，请检查网络后重试。', 0)
export const unconfigured = (): AccountError => new AccountError('此版本尚未配置账号服务。', 0)
export const otherSession = (): AccountError => new AccountError('登录账号已切换，请重新操作。', 401)
