// The bridge: runs in the console and output pages before their own scripts and puts the host's
// operations there as global objects. Each operation sends one message on one channel.
import { contextBridge, ipcRenderer } from 'electron'
import type {
  BridgeObjects,
  OneWayChannels,
  PushChannels,
  RequestChannels,
  SyncChannels,
} from '../common/bridge-api.ts'

/**
 * Only the pathname is read here, so nothing more of the page's location is declared.
 */
declare const location: { pathname: string }

/**
 * These two objects go only to a page whose path is '/'. SharedObjects takes all that is left of
 * BridgeObjects, so an object added to that type must also be given in `shared` before this
 * compiles.
 */
type ConsoleObjects = Pick<BridgeObjects, 'consoleWindowControl' | 'desktopUpdates'>
type SharedObjects = Omit<BridgeObjects, keyof ConsoleObjects>

// A caller's type tells what the channel's action answers.
function ask<Channel extends keyof RequestChannels, Answer>(
  channel: Channel,
  ...args: RequestChannels[Channel]['args']
): Promise<Answer> {
  // The promise rejects when the host's handler throws. Nothing checks the answer at run time: its
  // type is inferred from what the caller expects.
  return ipcRenderer.invoke(channel, ...args)
}

function tell<Channel extends keyof OneWayChannels>(channel: Channel, ...args: OneWayChannels[Channel]): void {
  ipcRenderer.send(channel, ...args)
}

function wait<Channel extends keyof SyncChannels>(
  channel: Channel,
  ...args: SyncChannels[Channel]['args']
): SyncChannels[Channel]['result'] {
  // Blocks the page's script until the host sets returnValue on the event, so the handler has to
  // set it on every path.
  return ipcRenderer.sendSync(channel, ...args)
}

function follow<Channel extends keyof PushChannels>(
  channel: Channel,
): (callback: (payload: PushChannels[Channel]) => void) => void {
  return callback => {
    // The Electron event stops here and the page gets the payload alone. Each call adds a listener
    // that stays, so two registrations both run for one push.
    ipcRenderer.on(channel, (_event, payload) => callback(payload))
  }
}

const shared: SharedObjects = {
  localPreferences: { save: (key, value) => wait('storage:preference', key, value) },
  projectionWindowControl: {
    // The operations of a group share one channel, and the first argument names the action by
    // which the host's handler chooses.
    show: () => ask('projection:control', 'show'),
    close: () => ask('projection:control', 'close'),
    minimize: () => ask('projection:control', 'minimize'),
    status: () => ask('projection:control', 'status'),
    recoverScreen: id => ask('projection:control', 'recover-screen', id),
    // Roles that are not given stay as they are, null roles are refused: so nothing is filled in.
    saveSelection: (...choice) => ask('projection:control', 'save-selection', ...choice),
    onStatus: follow('projection:status'),
  },
  presentationControl: {
    native: process.platform === 'win32',
    // The default fills in only for a missing or undefined output: convert(bytes, '.ppt') sends
    // 'convert', bytes, '.ppt', 'pdf'.
    convert: (bytes, extension, output = 'pdf') => ask('presentation:control', 'convert', bytes, extension, output),
    pick: () => ask('presentation:control', 'pick'),
    command: (action, page) => ask('presentation:control', action, page),
  },
  reminderWindowControl: { sync: () => tell('reminder:sync') },
  flowBackupControl: {
    inspect: id => ask('flow-backup:control', 'inspect', id),
    export: id => ask('flow-backup:control', 'export', id),
    import: () => ask('flow-backup:control', 'import'),
  },
  desktopLaunchControl: { ready: () => tell('desktop-launch:ready') },
  motionBackgroundControl: {
    list: () => ask('motion-backgrounds:control', 'list'),
    download: id => ask('motion-backgrounds:control', 'download', id),
  },
  subscriptionControl: {
    account: () => ask('subscription:control', 'account'),
    login: values => ask('subscription:control', 'login', values),
    register: values => ask('subscription:control', 'register', values),
    forgotPassword: values => ask('subscription:control', 'forgot-password', values),
    logout: () => ask('subscription:control', 'logout'),
    // Must keep this spelling, unlike 'forgot-password': the host uses the action as the name of
    // the account client's method.
    changePassword: values => ask('subscription:control', 'changePassword', values),
    onAccountChange: follow('subscription:account-change'),
    onExpired: follow('subscription:expired'),
  },
  slideCloudControl: {
    call: (action, data) => ask('slide-cloud:control', action, data),
    onProgress: follow('slide-cloud:progress'),
  },
  fileLibraryControl: {
    platform: process.platform,
    call: (action, id) => ask('file-library:control', action, id),
    onProgress: follow('file-library:progress'),
  },
  supportControl: { call: (action, data) => ask('support:control', action, data) },
}

const consoleOnly: ConsoleObjects = {
  consoleWindowControl: { setZoom: percent => tell('console:zoom', percent), userGuide: () => ask('console:guide') },
  desktopUpdates: { check: () => ask('update:check'), download: () => ask('update:download') },
}

/**
 * An output page at /projection.html gets the shared objects alone. Query and fragment are not
 * part of the pathname and don't affect the choice.
 */
const objects = location.pathname === '/' ? { ...shared, ...consoleOnly } : shared
// The context bridge hands the page copies of plain values and wrapped functions, so `platform`
// and `native` keep the value they had when the page loaded.
for (const [name, object] of Object.entries(objects)) contextBridge.exposeInMainWorld(name, object)
