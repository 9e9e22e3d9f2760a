// What the operator can already use while the console is still starting: there is no drawer yet.
export { consoleState } from '../console/state.ts'
export { addHymnToFlow } from '../console/workspaces/hymns.ts'
