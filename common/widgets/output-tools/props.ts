// What the form of the output tools shows and answers: the records of notice and caption background, and the
// form's own arguments.

export type NoticePaletteKey = 'charcoal' | 'ivory' | 'navy' | 'forest' | 'amber'
export type NoticePalettes = Readonly<Record<NoticePaletteKey, { label: string; background: string; color: string }>>

export interface LiveNotice {
  text: string
  visible: boolean
  position: 'bottom' | 'top'
  /** Also shown on broadcast screens. */
  broadcast: boolean
  palette: NoticePaletteKey
  /** Percent. */
  backgroundOpacity: number
}

export type BackgroundMode = 'black' | 'green' | 'custom' | 'transparent'

export interface BroadcastBackground {
  mode: BackgroundMode
  color: string
}

/** A notice over what the screens show, in an element of the form. */
interface NoticePreview {
  render(notice: LiveNotice): void
  dispose(): void
}

export interface OutputDraft {
  notice: LiveNotice
  speakerMessage: string
  background: BroadcastBackground
}

export interface OutputToolsProps {
  /** What the form starts from. */
  initial: OutputDraft
  /** The stored notice, which can change while the page is open. */
  notice: LiveNotice
  noticeLimit: number
  noticePalettes: NoticePalettes
  singleLineNotice(value: unknown): string
  cutText(text: string, units: number): string
  /** The output windows are on the screens. */
  isOpen(): boolean
  /** `stage` lies in the frame. */
  mountPreview(frame: HTMLElement, stage: HTMLElement): NoticePreview
  /** Returns the message to show; fails when nothing was saved. */
  onSave<S extends keyof OutputDraft>(section: S, value: OutputDraft[S]): string
  onHide(): string
  onClose(): void
}

/** Renders the form; a new key starts a fresh one, and without props nothing is left. */
export type MountOutputTools = (host: HTMLElement) => (key?: number, props?: OutputToolsProps) => void
