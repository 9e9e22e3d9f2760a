// Starts the host in Electron.
import * as electron from 'electron'
import { startHost } from './desktop.ts'

startHost(electron)
