// The processes of this computer, by what they were started with.
import { readdirSync, readFileSync } from 'node:fs'

export const readArguments = (id: string): string => readFileSync(`/proc/${id}/cmdline`, 'utf8')

/** Every process that has the text among its arguments. */
export function processes(text: string): string[] {
  return readdirSync('/proc').filter(id => {
    if (!/^\d+$/.test(id) || Number(id) === process.pid) return false
    try {
      return readArguments(id).includes(text)
    } catch {
      return false
    }
  })
}
