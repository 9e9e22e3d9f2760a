// Starts the host in Electron.
import * as electron from 'electron'
import { startHost } from './desktop.ts'
import { unusedFeatures } from './shell/unused-features.ts'

electron.app.commandLine.appendSwitch('disable-features', unusedFeatures.join())
startHost(electron)
