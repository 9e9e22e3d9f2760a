// What the forms of the sign-in screens have in common.
import { Alert, Button, type ButtonProps, Form, type FormInstance, Input } from 'antd'
import { type ReactNode, type RefObject, useEffect } from 'react'
import { type AuthMessages, authMessage } from './texts.ts'

interface ErrorBoxProps {
  /** In the service's words. */
  message: string
  texts: AuthMessages
  place: RefObject<HTMLDivElement | null>
}

export function ErrorBox({ message, texts, place }: ErrorBoxProps) {
  if (!message) return null
  return (
    <div className="auth-error" ref={place} tabIndex={-1}>
      <Alert type="error" showIcon title={authMessage(texts, message)} />
    </div>
  )
}

/** The kit's own ring stays for good when an answer comes within the frame in which it appeared. */
const busyRing = { icon: <span className="auth-busy" /> }

interface SendButtonProps {
  isBusy: boolean
  disabled?: boolean
  children: ReactNode
}

export function SendButton({ isBusy, disabled = false, children }: SendButtonProps) {
  return (
    // It stays blue while the fields beside it are disabled.
    <Button type="primary" htmlType="submit" block loading={isBusy && busyRing} disabled={disabled}>
      {children}
    </Button>
  )
}

interface TextLinkProps extends Pick<ButtonProps, 'autoFocus' | 'children' | 'disabled' | 'onClick'> {
  isBusy?: boolean
}

/** An action among the words. */
export function TextLink({ isBusy = false, ...props }: TextLinkProps) {
  return <Button type="link" className="auth-link" loading={isBusy && busyRing} {...props} />
}

export function EmailField({ texts, label }: { texts: AuthMessages; label: string }) {
  return (
    <Form.Item
      name="email"
      label={label}
      validateFirst
      validateTrigger="onBlur"
      rules={[
        { required: true, whitespace: true, message: texts.emailRequired },
        { type: 'email', transform: value => String(value).trim(), message: texts.emailInvalid },
      ]}
    >
      <Input
        inputMode="email"
        autoComplete="email"
        autoCapitalize="none"
        spellCheck={false}
        maxLength={254}
        placeholder="name@example.org"
      />
    </Form.Item>
  )
}

function recheck(form: FormInstance, names: string[]): void {
  const faulty = names.filter(name => form.getFieldError(name).length > 0)
  if (faulty.length > 0) form.validateFields(faulty).catch(() => {})
}

/** Answers what a form does with its changes: a field that shows an error is checked again at once. */
export function useFieldErrors(form: FormInstance, texts: AuthMessages): (changes: object) => void {
  // In another language, too, so that no error stays in the old one.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the texts are what the rules say.
  useEffect(() => {
    recheck(
      form,
      form.getFieldsError().map(({ name }) => String(name[0])),
    )
  }, [form, texts])
  return changes => recheck(form, Object.keys(changes))
}

/** Puts the focus into a field, its text selected. */
export function focusField(form: FormInstance, name: string): void {
  form.getFieldInstance(name)?.focus({ cursor: 'all' })
}
