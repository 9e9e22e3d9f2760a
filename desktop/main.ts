// Starts the host in Electron.
import * as electron from 'electron'
import { startHost } from './desktop.ts'

// The system's media keys and player controls would stop a film on one screen alone.
electron.app.commandLine.appendSwitch('disable-features', 'HardwareMediaKeyHandling')
startHost(electron)
