// The editor of a song's words. What it saves is a local edit; the hymnal's own words stay.
import type { LyricSection } from '../../common/frames/hymn.ts'
import { interfaceErrorMessage, t } from '../../common/i18n.ts'
import { button, element } from '../../common/ui-actions.ts'
import type { HymnOverride, Song } from '../records.ts'
import { carrySectionNotes } from '../section-notes.ts'
import type { Given } from './area.ts'
import { createEditorDialog, keepOverride, readOverride } from './editor-dialog.ts'
import { lyricsFor, overrideId } from './songs.ts'
import { isOverrideConflict, writeOverride } from './store.ts'
import { lyricsText, readLyrics } from './typed-lyrics.ts'

/**
 * Opens a dialog that holds the words now in force as plain text, and turns what is typed back
 * into sections. submit checks the text and hands store an override, or undefined for a reset;
 * store writes it, carries the section notes over, updates the shared state and shows the song
 * again. A failed write goes through takeFailure, which leaves the dialog open with the typed
 * text. The flags isReset, isBusy and isStale carry the dialog's condition between these steps.
 */
export function editLyrics(
  area: Given<'state' | 'options' | 'collectionLabel' | 'replaceSelected' | 'select' | 'render'>,
  song: Song,
): void {
  const { state, options } = area
  const id = overrideId(song.id, 'lyrics')
  // Taken once, at opening. Its revision goes along with the write, so that a save made elsewhere
  // since then can be told as a conflict.
  const stored = state.overrides.get(id)
  const former = lyricsFor(song, state.overrides)
  const formerText = lyricsText(former)
  let isReset = false
  let isBusy = false
  /** Another window has saved other words meanwhile. */
  let isStale = false

  const { dialog, body, cancel, save, report, open } = createEditorDialog(area, song, {
    id: 'hymn-lyrics-editor',
    title: t('编辑歌词'),
    isBusy: () => isBusy,
    // text is a const declared further down, so this callback may run only after the setup has
    // passed that line; called earlier it would throw.
    isChanged: () => text.value !== formerText,
    submit,
  })
  const field = element('label', 'field')
  const text = element('textarea')
  text.rows = 14
  text.value = formerText
  field.append(element('span', '', t('歌词')), text)
  body.append(field, element('p', 'hymn-hint', t('每行写一句，段落之间留一个空行。')))
  const reset = button(t('恢复诗库原文'), () => {
    text.value = lyricsText(song.lyrics)
    text.ariaInvalid = null
    isReset = true
    // Enabled even if the text equals formerText, because dropping the override is a change of its
    // own. Nothing is stored before the save.
    save.disabled = false
    report(t('保存后将使用诗库原文。'), '')
  })
  reset.hidden = !stored
  cancel.before(reset)
  save.disabled = true

  text.addEventListener('input', () => {
    // Typing after a reset makes the text an edit again; otherwise submit would drop the override
    // and lose what was typed.
    isReset = false
    text.ariaInvalid = null
    save.disabled = isStale || text.value === formerText
    report(isStale ? t('歌词已在另一个窗口修改。请重新打开编辑。') : '')
  })

  function setBusy(busy: boolean): void {
    isBusy = text.readOnly = busy
    cancel.disabled = busy
    // After a conflict both buttons stay disabled when the busy state ends, since the revision in
    // stored is outdated until the editor is opened again.
    save.disabled = reset.disabled = busy || isStale
  }

  async function takeFailure(error: unknown): Promise<void> {
    let message = interfaceErrorMessage(error)
    if (isOverrideConflict(error)) {
      isStale = true
      // The rejection is caught here so that setBusy(false) below still runs; only the message
      // changes.
      await readOverride(area, id).catch(() => {
        message = t('无法读取最新歌词，请刷新后再编辑。')
      })
    }
    setBusy(false)
    report(message)
    text.focus()
  }

  async function store(override: HymnOverride | undefined): Promise<void> {
    setBusy(true)
    report(t('正在保存歌词…'), 'working')
    try {
      await writeOverride(id, stored?.revision, override)
    } catch (error) {
      await takeFailure(error)
      return
    }
    const done = t(override ? '已保存本机歌词。' : '已恢复诗库原文。')
    let feedback: Parameters<typeof options.onFeedback> = [done, 'success']
    try {
      // Runs after the write has succeeded, so a failed save leaves the notes with the former
      // words.
      carrySectionNotes(song.id, former, (override?.sections as LyricSection[] | undefined) ?? song.lyrics)
    } catch (error) {
      // The words are saved all the same.
      feedback = [interfaceErrorMessage(error)]
    }
    keepOverride(area, id, override)
    dialog.close()
    const { selected } = state
    // The selection may have moved on during the write. Only the edited song is selected anew; for
    // another one a render is enough.
    if (selected?.id === song.id) area.select(selected, state.format, { keepBook: true })
    else area.render()
    options.onFeedback(...feedback)
  }

  function submit(): void {
    if (isBusy || save.disabled) return
    const sections = readLyrics(text.value, former)
    // A reset passes even with an empty field, as a hymnal may hold no words for the song.
    if (!isReset && !sections.length) {
      text.ariaInvalid = 'true'
      report(t('请输入歌词后再保存。'))
      return
    }
    void store(isReset ? undefined : { id, revision: crypto.randomUUID(), sections })
  }

  open(text)
}
