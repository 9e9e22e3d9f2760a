// The help-and-feedback page.

export function setupSupport(_openAccount: () => void, _assistantUrl = ''): void {}
