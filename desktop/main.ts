// Starts the host in Electron.
import * as electron from 'electron'
import { startHost } from './desktop.ts'

const unusedFeatures = [
  // The system's media keys and player controls would stop a film on one screen alone.
  'HardwareMediaKeyHandling',
  // A process for the next site that somebody may visit: the program's pages are of one.
  'SpareRendererForSitePerProcess',
]
electron.app.commandLine.appendSwitch('disable-features', unusedFeatures.join())
startHost(electron)
