// What pages and host tell each other about the account and what the service keeps for it: the signed-in
// account, cloud files, copies of documents and support tickets; and the actions by which pages ask for them.

export interface AccountRecord {
  accountId?: number | undefined
  /** Only an `owner` may sign in here. */
  role: string
  email: string
  organization: string
}

export interface AccountState {
  account: AccountRecord | null
  /** Someone is signed in, but the service is out of reach: the account is the last known one. */
  offline: boolean
  /** The service refused the saved sign-in, which is gone. */
  expired?: true
}

/** The service has sent a code to the address and wants it back: nobody is signed in yet. */
export interface VerificationRequest {
  verification: { token: string; email: string }
}

/** The cloud file library, one file at a time; `call` takes the action and a file's id. */
export interface FileLibraryActions {
  status: FileLibraryStatus
  list: CloudFileList
  upload: FileUploads
  delete: unknown
  download: FileDownload
  import: CloudFileLink
  'reveal-download': undefined
  'cancel-transfer': undefined
}

export interface FileLibraryStatus {
  available: boolean
  configured?: boolean
}

export interface CloudFile {
  id: string
  /** With its extension. */
  name: string
  mime: string
  size: number
  /** In milliseconds, like all times here. */
  uploaded: number
}

export interface CloudFileList {
  files: CloudFile[]
  quotaMiB: number
  usedBytes: number
  /** Still being processed, and not among the used ones. */
  pendingBytes: number
  /** A number only when copies of documents share the space. */
  documentBytes?: number | null
}

export interface FileUploads {
  count: number
  failures: { name: string; message: string }[]
  canceled?: true
}

export interface FileDownload {
  saved: boolean
  canceled?: true
  /** Names the saved file to `reveal-download`. */
  revealId?: string
}

/** The address gives the file's bytes once. */
export interface CloudFileLink extends CloudFile {
  url: string
}

export interface FileLibraryProgress {
  bytes: number
  total: number
  name: string
  /** `sending` counts what the host sends, `upload` what the service says it received. */
  stage: 'sending' | 'saving' | 'upload' | 'uploaded' | 'download'
}

/** The cloud copies of slide documents. */
export interface SlideCloudActions {
  list: SlideCloudList
  inspect: SlideCloudInspection
  upload: CloudDocumentVersion
  download: { deckId: string; title: string }
  delete: unknown
}

export interface CloudDocumentVersion {
  id: string
  version: number
  updated: number
}

export interface CloudDocument extends CloudDocumentVersion {
  title: string
  pages: number
  /** Of its attachments. */
  bytes: number
}

/** Ties a document of this computer to a cloud copy; each account has links of its own. */
export interface SlideCloudLink {
  cloudId: string
  /** The version that both sides had last; 0 until the first upload has finished. */
  version: number
  /** The document's content at that time. */
  fingerprint: string
  synced?: number
  /** The separate copy that is being made, until it is finished. */
  pendingFork?: SlideCloudLink
}

export type SlideCloudState = 'same' | 'local' | 'remote' | 'conflict' | 'missing' | 'local-only'

export interface SlideCloudLinkView extends SlideCloudLink {
  deckId: string
  localRevision: string
  state: SlideCloudState
}

export interface SlideCloudList {
  accountId: number
  accountLabel: string
  documents: CloudDocument[]
  links: SlideCloudLinkView[]
  cloudStorage?: { usedBytes: number; quotaMiB: number }
}

/** What an upload would send. */
export interface SlideCloudInspection {
  accountId: number
  accountLabel: string
  revision: string
  title: string
  pages: number
  bytes: number
  linked: boolean
}

/** Tickets of the help-and-feedback page. */
export interface SupportActions {
  badge: { unread: number }
  list: SupportList
  detail: SupportTicket
  read: { unread: number; ticketUnread: number | boolean }
  send: SupportTicket
  /** A data address. */
  image: string
  download: { saved: boolean }
}

type SupportStatus = 'open' | 'waiting' | 'resolved'

export interface SupportRow {
  id: number
  title: string
  status: SupportStatus
  updatedAt: number
  unread: number | boolean
}

export interface SupportList {
  rows: SupportRow[]
  /** Leads to the next page; nothing at the end. */
  next?: number | string | null
  unread: number
  attachmentsEnabled: boolean
}

export interface SupportTicket {
  id: number
  title: string
  status: SupportStatus
  unread: number | boolean
  messages: SupportMessage[]
}

export interface SupportMessage {
  id: number
  /** `staff` for the support team. */
  sender: string
  createdAt: number
  body?: string
  blocks?: SupportBlock[]
  attachments: { id: string; name: string; image: boolean }[]
}

export interface SupportRun {
  /** A line break is a run of one line feed. */
  text: string
  bold: boolean
  italic: boolean
}

/** A picture names its attachment: by its id, in a sent message by its place among them. */
export type SupportBlock<Attachment = string> =
  { type: 'paragraph'; runs: SupportRun[] } | { type: 'image'; attachment: Attachment }

/** A ticket or reply as it goes to the service. */
export interface SupportSending {
  /** The ticket that is answered. */
  id?: number
  title: string
  category: string
  /** The same for each try of one text: a known one answers the same ticket. */
  operation: string
  /** Contents in base64. */
  attachments: { name: string; content: string }[]
  blocks: SupportBlock<number>[]
}
