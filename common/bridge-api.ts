// Everything that pages and host say to each other over the bridge: the channels with their
// arguments and answers, and the objects that the bridge puts into the pages. Both ends import it,
// so a changed message is a type error until both handle it.
import type {
  AccountState,
  FileLibraryActions,
  FileLibraryProgress,
  SlideCloudActions,
  SupportActions,
  VerificationRequest,
} from './account-records.ts'
import type { DisplayRole, ProjectionStatus } from './projection-status.ts'

/** A failure that travels as a value, so that its status arrives too; 0 when the service was out of reach. */
export type HostResult<Value = unknown> = { ok: true; value: Value } | { ok: false; status: number; message: string }

export type PreferenceAnswer = { ok: true } | { ok: false; error: string; name: string }

export interface UpdateAnswer {
  status: 'available' | 'current' | 'unavailable' | 'unconfigured' | 'error'
  currentVersion?: string
  version?: string
}

export interface FlowInspection {
  title: string
  count: number
  totalBytes: number
  issues: string[]
  /** The ids of the cues behind the issues. */
  issueItems: string[]
}

export interface ImportedFlow {
  id: string
  name: string
  /** Of its cues. */
  count: number
}

export interface MotionBackground {
  id: string
  title: string
  poster: string
  category: string
  cached: boolean
}

export type SlideShowAction = 'start' | 'next' | 'previous' | 'goto' | 'stop'

/** Channels that answer: arguments and result. */
export interface RequestChannels {
  'console:guide': { args: []; result: string }
  'update:check': { args: []; result: UpdateAnswer }
  'update:download': { args: []; result: boolean }
  'projection:control': {
    args: [action: string, ...values: unknown[]]
    result: ProjectionStatus & { applied?: boolean }
  }
  'presentation:control': {
    args: [action: string, value?: unknown, extension?: string, output?: string]
    result: Uint8Array | string | number | null
  }
  /** Bundles of whole services, under the name that they had first. The library's copies are another thing. */
  'flow-backup:control': { args: [action: string, id?: string]; result: unknown }
  'motion-backgrounds:control': { args: [action: string, id?: string]; result: MotionBackground[] | undefined }
  'subscription:control': {
    args: [action: string, values?: unknown]
    result: AccountState | VerificationRequest | undefined
  }
  'slide-cloud:control': { args: [action: string, data?: unknown]; result: HostResult }
  'file-library:control': { args: [action: string, id?: string]; result: HostResult }
  'support:control': { args: [action: string, data?: unknown]; result: HostResult }
}

/** Channels without an answer. */
export interface OneWayChannels {
  'console:zoom': [percent: number]
  'reminder:sync': []
  'desktop-launch:ready': []
}

/** The one channel on which a page waits until the host has answered. */
export interface SyncChannels {
  'storage:preference': { args: [key: string, value: string | null]; result: PreferenceAnswer }
}

/** Messages that the host sends to the console page by itself. */
export interface PushChannels {
  'projection:status': ProjectionStatus
  /** By the operator: somebody has signed in or out. */
  'subscription:account-change': undefined
  /** The service no longer knows the sign-in, which is gone. */
  'subscription:expired': undefined
  'slide-cloud:progress': string
  'file-library:progress': FileLibraryProgress
}

/** The bridge objects, as globals of the page. Only the console page has the first two. */
export interface BridgeObjects {
  consoleWindowControl: {
    setZoom(percent: number): void
    /** The guide's address; empty: none is set up. */
    userGuide(): Promise<string>
  }
  desktopUpdates: { check(): Promise<UpdateAnswer>; download(): Promise<boolean> }
  localPreferences: { save(key: string, value: string | null): PreferenceAnswer }
  projectionWindowControl: ProjectionWindowControl
  presentationControl: {
    readonly native: boolean
    convert(bytes: Uint8Array, extension: string, output?: 'pdf' | 'pptx'): Promise<Uint8Array>
    pick(): Promise<string | null>
    command(action: SlideShowAction, page?: number): Promise<number>
  }
  reminderWindowControl: { sync(): void }
  flowBackupControl: {
    inspect(id: string): Promise<FlowInspection>
    export(id: string): Promise<{ count: number } | null>
    import(): Promise<ImportedFlow | null>
  }
  desktopLaunchControl: { ready(): void }
  motionBackgroundControl: { list(): Promise<MotionBackground[]>; download(id: string): Promise<void> }
  subscriptionControl: {
    account(): Promise<AccountState>
    login(values: unknown): Promise<AccountState>
    register(values: unknown): Promise<AccountState | VerificationRequest>
    forgotPassword(values: unknown): Promise<void>
    logout(): Promise<AccountState>
    changePassword(values: { currentPassword: string; password: string }): Promise<AccountState>
    onAccountChange(callback: () => void): void
    onExpired(callback: () => void): void
  }
  slideCloudControl: {
    call<Action extends keyof SlideCloudActions>(
      action: Action,
      data?: object,
    ): Promise<HostResult<SlideCloudActions[Action]>>
    onProgress(callback: (message: string) => void): void
  }
  fileLibraryControl: {
    readonly platform: string
    call<Action extends keyof FileLibraryActions>(
      action: Action,
      id?: string,
    ): Promise<HostResult<FileLibraryActions[Action]>>
    onProgress(callback: (progress: FileLibraryProgress) => void): void
  }
  supportControl: {
    call<Action extends keyof SupportActions>(
      action: Action,
      data?: object,
    ): Promise<HostResult<SupportActions[Action]>>
  }
}

export interface ProjectionWindowControl {
  show(): Promise<ProjectionStatus>
  close(): Promise<ProjectionStatus>
  minimize(): Promise<ProjectionStatus>
  status(): Promise<ProjectionStatus>
  recoverScreen(id: number): Promise<ProjectionStatus>
  /** Without roles the saved roles stay as they are; null roles are refused. */
  saveSelection(
    ids: number[] | null,
    roles?: Record<string, DisplayRole> | null,
  ): Promise<ProjectionStatus & { applied: boolean }>
  onStatus(callback: (status: ProjectionStatus) => void): void
}

declare global {
  interface Window extends BridgeObjects {}
}
