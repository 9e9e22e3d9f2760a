// Finds files that call each other in a ring: through their imports, and through records of calls that are handed
// about, where the compiler sees no ring.

import { globSync, readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'

interface Source {
  path: string
  text: string
}

/** A type that is a record of calls, or has such records in it, and the names of its own calls. */
interface Table {
  calls: string[]
  parts: string[]
}

const matches = (text: string, pattern: RegExp): string[][] => [...text.matchAll(pattern)].map(found => [...found])

const declaration =
  /^(?:export )?(?:interface (\w+)(?: extends ([^{]+))? \{\n([\s\S]*?)^\}|type (\w+) = ([^{;]+?)\n(?! ))/gm

function findTables(sources: readonly Source[]): Map<string, Table> {
  const tables = new Map<string, Table>()
  for (const { text } of sources) {
    for (const [, name, parents = '', body = '', alias, parts = ''] of matches(text, declaration)) {
      const calls = matches(body, /^ {2}(\w+)\??\(/gm).map(([, call = '']) => call)
      tables.set(name ?? alias ?? '', { calls, parts: matches(parents + parts, /\w+/g).map(([part = '']) => part) })
    }
  }
  return tables
}

/** All calls that a record of this type has, each behind the name of the type that it comes from. */
function callsOf(name: string, tables: ReadonlyMap<string, Table>, seen = new Set<string>()): string[] {
  const table = tables.get(name)
  if (!table || seen.has(name)) return []
  seen.add(name)
  return [...table.calls.map(call => `${name}.${call}`), ...table.parts.flatMap(part => callsOf(part, tables, seen))]
}

/** By call, the files that answer it for others: with a record that they make for whoever asks, or that they export. */
function findAnswers(sources: readonly Source[], tables: ReadonlyMap<string, Table>): Map<string, string[]> {
  const answers = new Map<string, string[]>()
  for (const { path, text } of sources) {
    const answered = [
      /^export function [^\n]*?\): ([^\n]+) \{$/gm,
      /^\): ([^\n]+) \{$/gm,
      /^export const \w+: ([^\n]+) = \{$/gm,
    ]
      .flatMap(pattern => matches(text, pattern))
      // What a function that is answered takes is given to it.
      .flatMap(([, type = '']) =>
        matches(type.replace(/\([^()]*\) =>/g, ''), /\w+/g).flatMap(([name = '']) => callsOf(name, tables)),
      )
    for (const call of new Set(answered)) {
      const name = call.slice(call.indexOf('.') + 1)
      const isMade = new RegExp(`^\\s+(?:async )?${name}\\b(?:[(:,]| \\})|[{,] ${name}\\b(?:,| \\})`, 'm').test(text)
      if (isMade) answers.set(call, [...(answers.get(call) ?? []), path])
    }
  }
  return answers
}

/** The names under which records of calls are known: of variables, parameters and fields. */
function findRecords(sources: readonly Source[], tables: ReadonlyMap<string, Table>): Map<string, Set<string>> {
  const records = new Map<string, Set<string>>()
  for (const { text } of sources) {
    for (const [, record = '', type = ''] of matches(text, /\b(\w+)\??: (?:Pick<)?(\w+)/g)) {
      const calls = callsOf(type, tables)
      if (calls.length) records.set(record, new Set([...(records.get(record) ?? []), ...calls]))
    }
  }
  return records
}

/** Files that keep a record of calls which another one gives them, and who gives it: they call back. */
function findGivers(sources: readonly Source[], tables: ReadonlyMap<string, Table>): Map<string, string[]> {
  const givers = new Map<string, string[]>()
  const keeper = /^export function (\w+)\((\w+): (?:Partial<)?(\w+)>?\): void \{\n([\s\S]*?)^\}/gm
  for (const { path, text } of sources) {
    for (const [, name = '', given = '', type = '', body = ''] of matches(text, keeper)) {
      const isKept = new RegExp(`\\w = ${given}\\b|push\\(${given}\\)`).test(body) && callsOf(type, tables).length > 0
      const calling = sources.filter(other => isKept && other.text.includes(`${name}({`)).map(other => other.path)
      givers.set(path, [...(givers.get(path) ?? []), ...calling])
    }
  }
  return givers
}

export type Calls = ReadonlyMap<string, ReadonlySet<string>>

/** Which file calls which. */
export function readCalls(root: string, folder: string): Calls {
  const paths = globSync(`${folder}{.ts,/**/*.{ts,tsx}}`, { cwd: root, exclude: ['**/*.test.ts'] })
  const sources = paths.map(path => ({ path, text: readFileSync(join(root, path), 'utf8') }))
  const tables = findTables(sources)
  const answers = findAnswers(sources, tables)
  const records = findRecords(sources, tables)
  const givers = findGivers(sources, tables)
  const graph = new Map<string, Set<string>>()
  for (const { path, text } of sources) {
    const called = new Set(givers.get(path))
    for (const [, names = '', target = ''] of matches(
      text,
      /^(?:import|export) (?!type )([^'\n]*|\{[^}]*\} )from '(\.[^']+)'/gm,
    )) {
      const isTypes =
        /^\{/.test(names) && matches(names, /[^{},\s][^,}]*/g).every(([name = '']) => name.startsWith('type '))
      if (!isTypes) called.add(join(dirname(path), target))
    }
    // An element of the page has calls of its own, whatever others call by its name.
    const elements = new Set(matches(text, /\bconst (\w+) = (?:\$|element|button)[<(]/g).map(([, name]) => name))
    for (const [, record = '', call = ''] of matches(text, /\b(\w+)(?=\??\.(\w+)\b)/g)) {
      if (elements.has(record)) continue
      for (const known of records.get(record) ?? []) {
        if (known.endsWith(`.${call}`)) for (const answer of answers.get(known) ?? []) called.add(answer)
      }
    }
    called.delete(path)
    graph.set(path, called)
  }
  return graph
}

/** The files from which calls lead back to themselves, ring by ring. */
export function findRings(calls: Calls): string[][] {
  const reached = (from: string): Set<string> => {
    const seen = new Set<string>()
    const waiting = [...(calls.get(from) ?? [])]
    for (let next = waiting.pop(); next !== undefined; next = waiting.pop()) {
      if (seen.has(next)) continue
      seen.add(next)
      waiting.push(...(calls.get(next) ?? []))
    }
    return seen
  }
  const reach = new Map([...calls.keys()].map(path => [path, reached(path)]))
  const rings = new Map<string, string[]>()
  for (const [path, seen] of reach) {
    if (!seen.has(path)) continue
    const ring = [...seen].filter(other => reach.get(other)?.has(path)).sort()
    rings.set(ring.join(), ring)
  }
  return [...rings.values()]
}
