// The forms to sign in, to register and to ask for a new password, and the word that its mail is on the way.
import { Alert, Button, Checkbox, Form, Input } from 'antd'
import { useEffect, useRef, useState } from 'react'
import { recall, remember } from './memory.ts'
import { EmailField, ErrorBox, focusField, SendButton, TextLink, useFieldErrors } from './parts.tsx'
import { normalizeUsername, passwordLimit, registrationPasswordProblem } from './rules.ts'
import { fieldAnswers, wrongCredentials } from './service-answers.ts'
import { type AuthMessages, authMessage } from './texts.ts'
import { RegistrationVerification, type Verification } from './verification.tsx'

export type RequestMode = 'login' | 'register' | 'forgot'
export type FormMode = RequestMode | 'sent'

/** Fails with the service's own words. */
type Submit = (mode: RequestMode, values: Record<string, unknown>) => Promise<unknown>

/**
 * `RequestForm` takes the narrower `RequestMode`, so it can't be handed 'sent', a mode with
 * nothing to submit.
 */
interface FormProps<Mode> {
  mode: Mode
  texts: AuthMessages
  /** Entered in an earlier form. */
  identifier: string
  submit: Submit
  open(mode: FormMode, entered?: string): void
  onVerifying(isVerifying: boolean): void
}

/**
 * The fields of the three forms together. antd hands over the mounted ones, so a login brings no
 * `username` or `email` although the type promises them.
 */
interface Values {
  identifier: string
  username: string
  email: string
  password: string
  remember: boolean
}

type FieldName = keyof Values

const identifierMemory = 'languang-account-email'

/**
 * What was entered in an earlier form wins over what is remembered. `email` is filled from the
 * former alone and needs an @: 'anna' carried over from the login fills `identifier` and leaves
 * `email` empty.
 */
function startValues(identifier: string): Partial<Values> {
  const remembered = recall(identifierMemory)
  return {
    identifier: identifier || remembered,
    remember: remembered !== '',
    email: identifier.includes('@') ? identifier : '',
  }
}

/**
 * Skips what is already filled in: a login with a known identifier starts at the password.
 */
function firstField(mode: RequestMode, { identifier }: Partial<Values>): FieldName {
  if (mode === 'login') return identifier ? 'password' : 'identifier'
  return mode === 'register' ? 'username' : 'email'
}

/**
 * `Form.Item` hands its child `value`, `onChange` and `id` besides the declared prop. Spreading
 * them all is what ties the input to the form.
 */
function NameInput(props: { maxLength: number }) {
  return <Input {...props} autoComplete="username" autoCapitalize="none" spellCheck={false} />
}

function LoginFields({ texts }: { texts: AuthMessages }) {
  return (
    <>
      <Form.Item
        name="identifier"
        label={texts.identifier}
        rules={[{ required: true, whitespace: true, message: texts.identifierRequired }]}
      >
        <NameInput maxLength={254} />
      </Form.Item>
      <Form.Item name="password" label={texts.password} rules={[{ required: true, message: texts.passwordRequired }]}>
        <Input.Password autoComplete="current-password" maxLength={passwordLimit} />
      </Form.Item>
    </>
  )
}

function RegistrationFields({ texts }: { texts: AuthMessages }) {
  async function checkName(_: unknown, value: unknown): Promise<void> {
    // The normalized name serves this check alone; the form sends the name as it was typed.
    if (!normalizeUsername(value)) throw new Error(texts.usernameHint)
  }
  async function checkPassword(_: unknown, value: unknown): Promise<void> {
    const problem = registrationPasswordProblem(value)
    if (problem) throw new Error(texts.registrationPasswordErrors[problem])
  }
  return (
    <>
      <Form.Item
        name="username"
        label={texts.username}
        extra={texts.usernameHint}
        validateFirst
        validateTrigger="onBlur"
        rules={[{ required: true, whitespace: true, message: texts.usernameRequired }, { validator: checkName }]}
      >
        <NameInput maxLength={32} />
      </Form.Item>
      <EmailField texts={texts} label={texts.email} />
      <Form.Item
        name="password"
        label={texts.password}
        extra={texts.registrationPasswordHint}
        validateFirst
        validateTrigger="onBlur"
        rules={[{ required: true, message: texts.passwordRequired }, { validator: checkPassword }]}
      >
        <Input.Password autoComplete="new-password" maxLength={passwordLimit} />
      </Form.Item>
    </>
  )
}

function RequestForm({ mode, texts, identifier, submit, open, onVerifying }: FormProps<RequestMode>) {
  const [form] = Form.useForm<Values>()
  // Computed once, so later renders don't read `localStorage` again. `AuthScreen` keys the form by
  // its mode, so a change of mode mounts a new one with fresh start values.
  const [start] = useState(() => startValues(identifier))
  /** The service's last refusal that belongs under no field. */
  const [error, setError] = useState('')
  const [isBusy, setBusy] = useState(false)
  // While this is set, the code screen replaces the form. The form instance belongs to this
  // component, so the entries are still there when `changeRegistration` brings the form back.
  const [verification, setVerification] = useState<Verification>()
  /** Where the focus goes once the form can be used again. */
  const [focus, setFocus] = useState<FieldName | 'error' | undefined>(() => firstField(mode, start))
  // A ref holds at once, whereas `isBusy` counts from the next render; a second submit in between
  // would otherwise go out.
  const isSubmitting = useRef(false)
  const errorBox = useRef<HTMLDivElement>(null)
  // The language may change while a request runs.
  const currentTexts = useRef(texts)
  const recheckErrors = useFieldErrors(form, texts)

  useEffect(() => {
    currentTexts.current = texts
  }, [texts])

  // `showRefusal` asks for the focus while the fields are still disabled and can't take it. The
  // effect therefore waits for `isBusy` to fall, then clears the request so that the same field
  // can be asked for again.
  useEffect(() => {
    if (isBusy || !focus) return
    if (focus === 'error') errorBox.current?.focus()
    else focusField(form, focus)
    setFocus(undefined)
  }, [form, isBusy, focus])

  // Puts a refusal under its field if that field is mounted, otherwise into the error box.
  // '该邮箱已注册。' goes under `email` in a registration, but a login has no such field and shows it in
  // the box.
  function showRefusal(message: string): void {
    const field = fieldAnswers[message]
    if (field && form.getFieldInstance(field)) {
      form.setFields([{ name: field, errors: [authMessage(currentTexts.current, message)] }])
      setFocus(field)
      return
    }
    setError(message)
    // Wrong credentials are told in the box as well, but the focus goes to the password, ready to
    // be typed again.
    setFocus(mode === 'login' && wrongCredentials.includes(message) ? 'password' : 'error')
  }

  // Takes `remember` out of the values, since it is acted on here and isn't part of the request.
  async function send({ remember: isRemembered, ...values }: Values): Promise<void> {
    if (isSubmitting.current) return
    isSubmitting.current = true
    setError('')
    setBusy(true)
    try {
      const answer = (await submit(mode, values)) as { verification?: Verification } | undefined
      if (answer?.verification) {
        setVerification(answer.verification)
        onVerifying(true)
      } else if (mode === 'login') {
        // Saved after the login has succeeded, so a refused name isn't kept. Without the tick the
        // empty text deletes an earlier one.
        remember(identifierMemory, isRemembered ? values.identifier.trim() : '')
      } else if (mode === 'forgot') {
        open('sent', values.email)
      }
    } catch (failure) {
      showRefusal((failure as Error).message)
    } finally {
      // Released after a refusal too, so that another try gets through.
      isSubmitting.current = false
      setBusy(false)
    }
  }

  // Leaves the code screen for the filled-in form. The focus effect runs after that render, when
  // the address field exists again.
  function changeRegistration(): void {
    setVerification(undefined)
    onVerifying(false)
    setFocus('email')
  }

  // Takes along what was entered. 'anna' typed in the login survives a visit to 'forgot' with its
  // address left empty, since `open` in `AuthScreen` keeps the old identifier when the new one is
  // blank.
  const openFrom = (next: FormMode) =>
    open(next, form.getFieldValue(mode === 'login' ? 'identifier' : 'email') as string | undefined)

  if (verification) {
    return (
      <RegistrationVerification
        texts={texts}
        verification={verification}
        submit={values => submit('register', values)}
        onChange={changeRegistration}
      />
    )
  }
  return (
    <>
      <Form
        form={form}
        layout="vertical"
        requiredMark={false}
        initialValues={start}
        disabled={isBusy}
        aria-busy={isBusy}
        scrollToFirstError={{ focus: true }}
        onFinish={send}
        onValuesChange={changes => {
          setError('')
          recheckErrors(changes)
        }}
      >
        {mode === 'login' && <LoginFields texts={texts} />}
        {mode === 'register' && <RegistrationFields texts={texts} />}
        {mode === 'forgot' && <EmailField texts={texts} label={texts.registeredEmail} />}
        <ErrorBox message={error} texts={texts} place={errorBox} />
        {mode === 'login' && (
          <div className="auth-row">
            <Form.Item name="remember" valuePropName="checked" noStyle>
              <Checkbox>{texts.remember}</Checkbox>
            </Form.Item>
            <TextLink onClick={() => openFrom('forgot')}>{texts.forgot}</TextLink>
          </div>
        )}
        <SendButton isBusy={isBusy}>
          {mode === 'login' && (isBusy ? texts.signing : texts.login)}
          {mode === 'register' && (isBusy ? texts.sending : texts.sendCode)}
          {mode === 'forgot' && (isBusy ? texts.sending : texts.send)}
        </SendButton>
      </Form>
      {mode === 'login' && (
        <Button block disabled={isBusy} onClick={() => openFrom('register')}>
          {texts.register}
        </Button>
      )}
      {mode === 'register' && (
        <p className="auth-other">
          {texts.hasAccount}
          <TextLink disabled={isBusy} onClick={() => openFrom('login')}>
            {texts.goLogin}
          </TextLink>
        </p>
      )}
      {mode === 'forgot' && (
        <p className="auth-other">
          <TextLink disabled={isBusy} onClick={() => openFrom('login')}>
            {texts.backLogin}
          </TextLink>
        </p>
      )}
    </>
  )
}

/**
 * 'sent' makes no request and so stands apart from `RequestForm`. Its link passes no text to
 * `open`, so the address just used becomes the identifier of the login.
 */
export function AccountAuthForm({ mode, ...props }: FormProps<FormMode>) {
  if (mode !== 'sent') return <RequestForm mode={mode} {...props} />
  return (
    <>
      <Alert type="success" showIcon title={props.texts.sent} />
      <p className="auth-other">
        <TextLink autoFocus onClick={() => props.open('login')}>
          {props.texts.backLogin}
        </TextLink>
      </p>
    </>
  )
}
