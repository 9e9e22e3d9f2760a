// The fields of the countdown editor: the task as they have it, and which of them count.
import { t } from '../../common/i18n.ts'
import { $, reducedMotion, writeHidden, writeText } from '../../common/ui-actions.ts'
import { backgrounds, movingBackgrounds, plainBackground } from './backgrounds.ts'
import { setupTimingFields } from './editor-timing.ts'
import { usualReminder } from './face.ts'
import type { Timing } from './timing.ts'
import { tracks } from './tracks.ts'
import type { Attachment, StoredTask } from './versions.ts'

/** A task before it is stored. */
export type TaskFields = Omit<StoredTask, 'id' | 'revision' | 'updated'>

export interface EditorFields {
  /** With the values of a task; what it lacks is as in a new one. */
  fill(task: Partial<TaskFields>): void
  read(): TaskFields
  /** For the preview: a clock that stands at 0 where the time is no time. */
  readTiming(): Timing
  /** Shows the fields that count, and what follows from them. */
  refresh(): void
}

const usualVolume = 35

/** What the list does not have gives way to the usual one. */
function choose(list: HTMLSelectElement, value: string | undefined, usual: string): void {
  list.value = value ?? usual
  if (list.selectedIndex < 0) list.value = usual
}

const options = (choices: ReadonlyMap<string, string>): HTMLOptionElement[] =>
  Array.from(choices, ([id, label]) => new Option(t(label), id))

/** `changed` hears of the buttons that fill fields; what is typed or chosen announces itself. */
export function setupEditorFields(changed: () => void): EditorFields {
  const field = (name: string) => $<HTMLInputElement>(`#countdown-${name}`)
  const choice = (name: string) => $<HTMLSelectElement>(`#countdown-${name}`)
  const title = field('title')
  const text = field('text')
  const finish = field('finish')
  const showReminder = field('show-reminder')
  const reminder = field('reminder')
  const volume = field('volume')
  const preset = choice('message-preset')
  const background = choice('background')
  const music = choice('music')
  const timing = setupTimingFields(changed)
  let task: Partial<TaskFields> = {}

  const plain = document.createElement('optgroup')
  plain.label = t('简约背景')
  plain.append(...options(backgrounds))
  background.append(plain, new Option(t('导入图片或视频'), 'file'))
  music.append(...options(tracks))

  const showPreset = () => choose(preset, text.value, '')
  text.addEventListener('input', showPreset)
  preset.addEventListener('input', () => {
    if (preset.value) text.value = preset.value
    else text.select()
  })

  /** What is chosen now comes before what the task had. */
  function readFiles(): Pick<TaskFields, 'wallpaper' | 'wallpaperName' | 'soundtrack' | 'soundtrackName'> {
    const [wallpaper, soundtrack] = ['background-file', 'music-file'].map(name => field(name).files?.[0])
    return {
      ...(background.value === 'file' && {
        wallpaper: wallpaper ?? task.wallpaper,
        wallpaperName: wallpaper?.name ?? task.wallpaperName,
      }),
      ...(music.value === 'file' && {
        soundtrack: soundtrack ?? task.soundtrack,
        soundtrackName: soundtrack?.name ?? task.soundtrackName,
      }),
    }
  }

  const isFilm = (file: Attachment | undefined): boolean => file?.type.startsWith('video/') === true

  return {
    fill(values) {
      task = values
      title.value = values.title ?? ''
      text.value = values.text ?? text.placeholder
      finish.value = values.finish ?? finish.placeholder
      showReminder.checked = values.showReminder === true
      reminder.value = values.reminder || t(usualReminder)
      timing.fill(values)
      choose(background, values.background, plainBackground)
      choose(music, values.music, 'none')
      volume.valueAsNumber = values.volume ?? usualVolume
      showPreset()
    },
    read: () => ({
      title: title.value.trim(),
      text: text.value.trim(),
      finish: finish.value.trim() || finish.placeholder,
      ...timing.read(),
      showReminder: showReminder.checked,
      reminder: reminder.value.trim() || t(usualReminder),
      background: background.value,
      music: music.value,
      volume: volume.valueAsNumber,
      ...readFiles(),
    }),
    readTiming: timing.readValid,
    refresh() {
      timing.refresh()
      reminder.disabled = !showReminder.checked
      writeHidden($('#countdown-reminder-field'), reminder.disabled)
      const { wallpaper, wallpaperName = '', soundtrackName = '' } = readFiles()
      writeHidden($('#countdown-background-file-field'), background.value !== 'file')
      writeHidden($('#countdown-music-file-field'), music.value !== 'file')
      for (const [line, name] of [
        [$('#countdown-background-name'), wallpaperName],
        [$('#countdown-music-name'), soundtrackName],
      ] as const) {
        writeText(line, name)
        writeHidden(line, !name)
      }
      const moves = movingBackgrounds.has(background.value) || isFilm(wallpaper)
      writeHidden($('#countdown-motion-hint'), !moves || !reducedMotion().matches)
      writeHidden($('#countdown-volume-field'), music.value === 'none')
      writeText($('#countdown-volume-value'), `${volume.value}%`)
    },
  }
}
