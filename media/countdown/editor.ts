// The editor of a countdown task, which covers the console: its fields beside the picture that they give.
import { createEditorGuard } from '../../common/editor-guard.ts'
import type { LiveState } from '../../common/frames/live-state.ts'
import { interfaceErrorMessage, t } from '../../common/i18n.ts'
import {
  $,
  closeWorkspace,
  cutText,
  type FeedbackState,
  openWorkspace,
  reducedMotion,
  rememberFocus,
  setFeedbackState,
  writeHidden,
} from '../../common/ui-actions.ts'
import { plainBackground } from './backgrounds.ts'
import { setupEditorFields, type TaskFields } from './editor-fields.ts'
import { checkFiles, findFault } from './editor-save.ts'
import { releaseCountdown, renderCountdown } from './scene.ts'
import { countdownState } from './timing.ts'
import { readVersion, type StoredTask, writeTask } from './versions.ts'

export interface TaskEditorOptions {
  sent(): LiveState | undefined
  saved(task: StoredTask): void
  /** The editor has closed, and what opened it is no longer there. */
  focusLibrary(): void
}

export interface TaskEditor {
  /** Without a task a new one begins; a copy becomes one when it is saved. */
  open(task?: StoredTask, copy?: boolean): void
}

/** Leaves room for the mark of a copy. */
const copiedTitleLength = 55
/** The time until a start grows shorter while nobody types. */
const refreshMs = 15_000

function failureText(error: unknown): string {
  const isFull = error instanceof Error && error.name === 'QuotaExceededError'
  return isFull ? t('本机存储空间不足，无法保存任务。') : interfaceErrorMessage(error, '无法保存任务。')
}

export function createTaskEditor({ sent, saved, focusLibrary }: TaskEditorOptions): TaskEditor {
  const panel = $('#countdown-editor')
  const form = $<HTMLFormElement>('#countdown-form')
  const stage = $('#countdown-background-preview')
  const [running, finished] = [$('#countdown-preview-running'), $('#countdown-preview-finished')]
  const fields = setupEditorFields(refresh)

  /** The stored task that is being edited, as it was when the editor opened. */
  let edited: StoredTask | undefined
  /** What the fields began with: that task, a copy of one, or nothing. */
  let filled: Partial<TaskFields> = {}
  let opener: Element | null = null
  let refreshTimer: ReturnType<typeof setInterval> | undefined
  let isSaving = false

  const report = (text = '', state: FeedbackState = '') => setFeedbackState($('#countdown-editor-status'), text, state)
  const close = () => closeWorkspace(panel)
  const guard = createEditorGuard({ panel, form, prefix: 'countdown', close, busy: () => isSaving })

  function renderPreview(): void {
    const task = { ...fields.read(), ...fields.readTiming(), id: '', revision: '', updated: 0 }
    const lacksFile = task.background === 'file' && !task.wallpaper
    if (lacksFile) task.background = plainBackground
    task.text ||= $<HTMLInputElement>('#countdown-text').placeholder
    const frame = countdownState(task, { preview: true })
    if (finished.ariaPressed === 'true') frame.endAt = 0
    writeHidden($('#countdown-preview-note'), !lacksFile)
    void renderCountdown(stage, frame, task, { draft: true })
  }

  function refresh(): void {
    fields.refresh()
    renderPreview()
  }

  function switchPreview(shown: HTMLElement): void {
    for (const each of [running, finished]) each.ariaPressed = String(each === shown)
    renderPreview()
  }

  function setSaving(saving: boolean): void {
    isSaving = saving
    $<HTMLFieldSetElement>('#countdown-edit-fields').disabled = saving
    for (const id of ['save', 'cancel']) $<HTMLButtonElement>(`#countdown-${id}`).disabled = saving
  }

  async function save(): Promise<void> {
    if (isSaving) return
    const task: StoredTask = {
      id: edited?.id ?? crypto.randomUUID(),
      revision: crypto.randomUUID(),
      updated: Date.now(),
      ...fields.read(),
    }
    const fault = findFault(task)
    if (fault) {
      report(fault.message, 'error')
      fault.field.focus()
      return
    }
    const giveFocusBack = rememberFocus()
    setSaving(true)
    report(t('正在保存任务…'), 'working')
    try {
      await checkFiles(task, filled)
      await writeTask(task, edited, sent())
    } catch (error) {
      setSaving(false)
      report(failureText(error), 'error')
      giveFocusBack()
      return
    }
    // With the library's files: the operator's own may go with the stick that they lie on.
    const stored = await readVersion(task).catch(() => undefined)
    setSaving(false)
    saved(stored ?? task)
    close()
  }

  form.addEventListener('input', refresh)
  form.addEventListener('submit', event => {
    event.preventDefault()
    void save()
  })
  for (const each of [running, finished]) each.addEventListener('click', () => switchPreview(each))
  $('#countdown-cancel').addEventListener('click', guard.requestClose)
  reducedMotion().addEventListener('change', () => {
    if (!panel.hidden) fields.refresh()
  })
  panel.addEventListener('close', () => {
    guard.reset()
    clearInterval(refreshTimer)
    releaseCountdown(stage)
    stage.replaceChildren()
    // The row that opened the editor is drawn anew after a change.
    if (opener instanceof HTMLElement && opener.checkVisibility()) opener.focus()
    else focusLibrary()
  })

  return {
    open(task, copy = false) {
      if (!panel.hidden) return
      edited = copy ? undefined : task
      filled = task ?? {}
      if (copy && task) filled = { ...task, title: t('{0}（副本）', [cutText(task.title, copiedTitleLength)]) }
      form.reset()
      fields.fill(filled)
      fields.refresh()
      report()
      $('#countdown-editor-heading').textContent = t(copy ? '复制倒计时' : task ? '编辑倒计时' : '新建倒计时')
      opener = document.activeElement
      openWorkspace(panel)
      switchPreview(running)
      guard.reset()
      refreshTimer = setInterval(refresh, refreshMs)
    },
  }
}
