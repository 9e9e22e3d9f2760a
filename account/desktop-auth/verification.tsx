// The last step of a registration: the code from the e-mail.
import { Form, Input } from 'antd'
import { useEffect, useRef, useState } from 'react'
import { ErrorBox, focusField, SendButton, TextLink, useFieldErrors } from './parts.tsx'
import { normalizeVerificationCode } from './rules.ts'
import { requestExpired, tooEarly, tooManyTries, wrongCode } from './service-answers.ts'
import { type AuthMessages, authMessage } from './texts.ts'

/**
 * What the step has to know about a registration that waits for its code.
 */
export interface Verification {
  /**
   * Sent along with each check and each request for a new code, so the service can tell which
   * registration is meant.
   */
  token: string
  /**
   * Only shown to the operator here; it is not among the values this step submits.
   */
  email: string
}

interface VerificationProps {
  texts: AuthMessages
  verification: Verification
  /**
   * Serves both actions: `{ token, code }` checks a code, `{ token, resend: true }` asks for
   * another. A refusal has to arrive as a rejection whose `message` is one of the service's
   * answers, since that is what showRefusal compares.
   */
  submit(values: Record<string, unknown>): Promise<unknown>
  /** The operator goes back to the registration. */
  onChange(): void
}

/**
 * The wait on this side only. The service can still answer that it is too early, and then the wait
 * starts anew.
 */
const resendWaitMs = 60_000
const tickMs = 1000

/** Whole seconds until another code may be asked for, and the call that starts the wait again. */
function useResendWait(): [seconds: number, restart: () => void] {
  // The wait begins when the step appears, because a code has just been sent by then. The function
  // form reads the clock once and not on each draw.
  const [deadline, setDeadline] = useState(() => Date.now() + resendWaitMs)
  const [seconds, setSeconds] = useState(resendWaitMs / 1000)
  useEffect(() => {
    const timer = setInterval(tick, tickMs)
    function tick(): void {
      // Reckoned from the clock, not counted down, so a late or skipped tick does no harm.
      // Rounding up keeps the link closed to the end: 1400 ms left shows 2, 200 ms shows 1, and a
      // deadline that has passed shows 0.
      const left = Math.max(0, Math.ceil((deadline - Date.now()) / 1000))
      setSeconds(left)
      if (left === 0) clearInterval(timer)
    }
    // Without this first call, a wait that starts again would show the old number for up to a
    // second.
    tick()
    return () => clearInterval(timer)
  }, [deadline])
  // A new deadline runs the effect again, whose cleanup stops the old timer first, so two timers
  // never run side by side.
  return [seconds, () => setDeadline(Date.now() + resendWaitMs)]
}

/**
 * Both buttons go through `run`, which submits and hands a failure to `showRefusal`. That one
 * decides whether the message belongs at the field or in the error box, and asks for the focus
 * through state, to be given once the run is over.
 */
export function RegistrationVerification({ texts, verification, submit, onChange }: VerificationProps) {
  const [form] = Form.useForm<{ code: string }>()
  const [error, setError] = useState('')
  const [running, setRunning] = useState<'verify' | 'resend'>()
  const [isResent, setResent] = useState(false)
  // Set when the code can't be used any more. It blocks checking until a new code has been sent.
  const [isLocked, setLocked] = useState(false)
  // A wish for the focus that the effect below fulfils and then clears. It starts with the code
  // field, so the operator can type at once.
  const [focus, setFocus] = useState<'code' | 'error' | undefined>('code')
  const [seconds, restartWait] = useResendWait()
  const errorBox = useRef<HTMLDivElement>(null)
  // An answer may come after the language was changed. The running call still holds the texts of
  // its own draw, so it reads the present ones from here.
  const currentTexts = useRef(texts)
  const recheckErrors = useFieldErrors(form, texts)
  // `error` holds the service's answer and not its translation, so this comparison works in each
  // language. An expired request can't get a new code; going back to the details is what remains.
  const isExpired = error === requestExpired

  useEffect(() => {
    currentTexts.current = texts
  }, [texts])

  useEffect(() => {
    // The form is disabled during a run, and a disabled field can't take the focus, so the wish is
    // kept until `running` is cleared.
    if (running || !focus) return
    if (focus === 'error') errorBox.current?.focus()
    else focusField(form, 'code')
    // Cleared so that asking for the same place again is a change and runs the effect once more.
    setFocus(undefined)
  }, [form, running, focus])

  function showRefusal(message: string): void {
    if (wrongCode.includes(message)) {
      form.setFields([{ name: 'code', errors: [authMessage(currentTexts.current, message)] }])
      setFocus('code')
      return
    }
    // After too many tries a new code unlocks the form. After expiry the resend link is closed as
    // well.
    if (message === requestExpired || message === tooManyTries) setLocked(true)
    if (message === tooEarly) restartWait()
    setError(message)
    setFocus('error')
  }

  // The outcome of a successful check is left to the caller of `submit`. A successful resend is
  // dealt with here: the field is emptied, the lock is lifted and the wait starts over.
  async function run(action: 'verify' | 'resend', values: Record<string, unknown>): Promise<void> {
    if (running) return
    setRunning(action)
    setError('')
    try {
      await submit({ token: verification.token, ...values })
      if (action === 'resend') {
        form.resetFields()
        setResent(true)
        setLocked(false)
        restartWait()
        setFocus('code')
      }
    } catch (failure) {
      showRefusal((failure as Error).message)
    } finally {
      // Runs after success and failure alike, and so lets the effect give the focus that either
      // path has asked for.
      setRunning(undefined)
    }
  }

  return (
    <>
      <div id="auth-recipient" className="auth-recipient">
        <p>
          {texts.verifyPrompt} <strong>{verification.email}</strong>
        </p>
        <p>{texts.verifyHint}</p>
      </div>
      <Form
        form={form}
        layout="vertical"
        requiredMark={false}
        disabled={running !== undefined}
        aria-busy={running !== undefined}
        scrollToFirstError={{ focus: true }}
        onFinish={({ code }) => !isLocked && run('verify', { code })}
        onValuesChange={recheckErrors}
      >
        <Form.Item
          name="code"
          label={texts.verificationCode}
          normalize={normalizeVerificationCode}
          validateFirst
          rules={[{ required: true, pattern: /^[0-9]{6}$/, message: texts.verificationCodeInvalid }]}
        >
          <Input
            className="auth-code"
            inputMode="numeric"
            autoComplete="one-time-code"
            aria-describedby="auth-recipient"
          />
        </Form.Item>
        <ErrorBox message={error} texts={texts} place={errorBox} />
        <SendButton isBusy={running === 'verify'} disabled={running !== undefined || isLocked}>
          {running === 'verify' ? texts.verifying : texts.verifyAndRegister}
        </SendButton>
      </Form>
      <div>
        <p className="auth-resent" role="status">
          {isResent && texts.codeResent}
        </p>
        <div className="auth-row">
          <TextLink
            isBusy={running === 'resend'}
            disabled={running !== undefined || seconds > 0 || isExpired}
            onClick={() => run('resend', { resend: true })}
          >
            {running === 'resend'
              ? texts.sending
              : seconds > 0
                ? texts.resendIn.replace('{seconds}', String(seconds))
                : texts.resendCode}
          </TextLink>
          <TextLink disabled={running !== undefined} onClick={onChange}>
            {texts.changeRegistration}
          </TextLink>
        </div>
      </div>
    </>
  )
}
