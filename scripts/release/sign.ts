// Signs a Mac program ad hoc, as Apple's own tool does where there is no certificate. Macs with Apple's processors call a
// program damaged whose signature doesn't cover the whole of it.
import { createHash } from 'node:crypto'
import { lstatSync, mkdirSync, readdirSync, readFileSync, readlinkSync, writeFileSync } from 'node:fs'
import { join, parse } from 'node:path'
import { signProgram } from './sign-program.ts'

type Property = true | number | string | Buffer | { [key: string]: Property }

/**
 * What a pattern says of the paths that it fits. A flag is there or absent, never false.
 */
interface Rule {
  /** Holds code, which has a signature of its own. */
  nested?: true
  omit?: true
  optional?: true
  /**
   * Where several patterns fit, the greatest weight decides; none counts as 1.
   */
  weight?: number
}

/**
 * `Resources/ko.lproj/locversion.plist` fits the first two, and 1100 beats 1000, so it is left
 * out. `Base.lproj` outweighs the general rule with 1010 and so isn't optional.
 */
const localized: Record<string, Rule> = {
  '^Resources/.*\\.lproj/': { optional: true, weight: 1000 },
  '^Resources/.*\\.lproj/locversion.plist$': { omit: true, weight: 1100 },
  '^Resources/Base\\.lproj/': { weight: 1010 },
}
/** For systems before 2013. */
const oldRules: Record<string, Rule> = { '^Resources/': {}, '^version.plist$': {}, ...localized }
/**
 * Used for choosing here and also written into the list as `rules2`, so both change together. The
 * first pattern fits any path, which leaves none without a rule.
 */
const rules: Record<string, Rule> = {
  '^.*': {},
  '^[^/]+$': { nested: true, weight: 10 },
  '^(Frameworks|SharedFrameworks|PlugIns|Plug-ins|XPCServices|Helpers|MacOS|Library/(Automator|Spotlight|LoginItems))/':
    { nested: true, weight: 10 },
  '.*\\.dSYM($|/)': { weight: 11 },
  '^(.*/)?\\.DS_Store$': { omit: true, weight: 2000 },
  '^Info\\.plist$': { omit: true, weight: 20 },
  '^version\\.plist$': { weight: 20 },
  '^embedded\\.provisionprofile$': { weight: 20 },
  '^PkgInfo$': { omit: true, weight: 20 },
  '^Resources/': { weight: 20 },
  ...localized,
}

const sha1 = (bytes: Buffer) => createHash('sha1').update(bytes).digest()
const sha256 = (bytes: Buffer) => createHash('sha256').update(bytes).digest()

/**
 * Writes a value as XML, calling itself for what a dictionary holds. Buffers are objects too, so
 * they are told apart before the keys are read. Sorted keys make the text independent of the order
 * in which entries were added.
 */
function propertyList(value: Property, indent = ''): string {
  if (value === true) return `${indent}<true/>\n`
  if (typeof value === 'number') return `${indent}<real>${value}</real>\n`
  if (typeof value === 'string') return `${indent}<string>${escapeMarkup(value)}</string>\n`
  if (Buffer.isBuffer(value)) return `${indent}<data>\n${indent}${value.toString('base64')}\n${indent}</data>\n`
  const keys = Object.keys(value).sort()
  if (!keys.length) return `${indent}<dict/>\n`
  const inner = `${indent}\t`
  const rows = keys.map(key => `${inner}<key>${escapeMarkup(key)}</key>\n${propertyList(value[key]!, inner)}`)
  return `${indent}<dict>\n${rows.join('')}${indent}</dict>\n`
}

/**
 * The ampersand goes first; otherwise the `&` of a new `&lt;` would be escaped again.
 */
const escapeMarkup = (text: string) => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;')

/**
 * A rule that says nothing is written as a bare `true`, not as an empty dictionary.
 */
const ruleList = (table: Record<string, Rule>): Property =>
  Object.fromEntries(Object.entries(table).map(([path, rule]) => [path, Object.keys(rule).length ? { ...rule } : true]))

/**
 * `Frameworks/Some.framework` fits `^.*` with 1 and the rule for code with 10, so it counts as
 * code. At equal weight the earlier in the table wins, as the sort is stable.
 */
function findRule(table: Record<string, Rule>, path: string): Rule | undefined {
  const fitting = Object.entries(table).filter(([pattern]) => new RegExp(pattern).test(path))
  return fitting.map(([, rule]) => rule).sort((a, b) => (b.weight ?? 1) - (a.weight ?? 1))[0]
}

/** What the signature says of each file below the folder; code in it is signed on the way. */
function listFiles(folder: string, program: string): Property {
  const files: Record<string, Property> = {}
  const oldFiles: Record<string, Property> = {}
  const visit = (path: string) => {
    for (const name of readdirSync(join(folder, path))) {
      const inner = path + name
      const file = join(folder, inner)
      const rule = findRule(rules, inner)
      // Doesn't follow links, so a link to a folder is listed with its target and not walked
      // through.
      const entry = lstatSync(file)
      // The program's signature will hold the digest of this list, and `_CodeSignature` holds the
      // list itself, so neither can be in it.
      if (inner === program || inner === '_CodeSignature') continue
      // A folder in a place for code is signed as a whole if its name has a dot, such as `Some
      // Helper.app`. `Frameworks` itself has none and is walked, and so is `Resources/ko.lproj`,
      // whose rule isn't one for code.
      if (entry.isDirectory() && !(rule?.nested && name.includes('.'))) {
        visit(`${inner}/`)
        continue
      }
      if (!rule || rule.omit) continue
      const optional = rule.optional && { optional: rule.optional }
      if (entry.isSymbolicLink()) {
        files[inner] = { symlink: readlinkSync(file), ...optional }
      } else if (rule.nested) {
        // A single file here has to be a Mac program, since `signProgram` throws on others.
        // Signing rewrites it, and its new digest goes into the list.
        const cdhash = entry.isDirectory() ? signBundle(file) : signProgram(file, parse(file).name)
        files[inner] = { cdhash, requirement: `cdhash H"${cdhash.toString('hex')}"` }
      } else {
        const bytes = readFileSync(file)
        files[inner] = { hash2: sha256(bytes), ...optional }
        const oldRule = findRule(oldRules, inner)
        // The old list takes only plain files, with a bare digest unless the file is optional.
        // Links and nested code never get here.
        if (oldRule && !oldRule.omit) oldFiles[inner] = optional ? { hash: sha1(bytes), ...optional } : sha1(bytes)
      }
    }
  }
  visit('')
  return { files: oldFiles, files2: files, rules: ruleList(oldRules), rules2: ruleList(rules) }
}

/** Signs a program or framework, all that lies in it first. Answers the digest that stands for it in what holds it. */
export function signBundle(bundle: string): Buffer {
  const { name, ext } = parse(bundle)
  const isFramework = ext === '.framework'
  // A framework's files lie in `Versions/A`; an application has them in `Contents`.
  const folder = join(bundle, isFramework ? 'Versions/A' : 'Contents')
  const program = isFramework ? name : `MacOS/${name}`
  const information = readFileSync(join(folder, isFramework ? 'Resources/Info.plist' : 'Info.plist'))
  // Without an identifier in the description the bundle's name is used.
  const [, identifier = name] = /<key>CFBundleIdentifier<\/key>\s*<string>([^<]+)/.exec(information.toString()) ?? []

  // Making the list signs the code inside and so changes those files; it has to be finished before
  // this bundle's own program is signed.
  const resources = Buffer.from(
    `<?xml version="1.0" encoding="UTF-8"?>\n` +
      `<!DOCTYPE plist PUBLIC "-//Apple//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">\n` +
      `<plist version="1.0">\n${propertyList(listFiles(folder, program))}</plist>\n`,
  )
  mkdirSync(join(folder, '_CodeSignature'), { recursive: true })
  writeFileSync(join(folder, '_CodeSignature/CodeResources'), resources)
  // Comes last, as it needs the digest of exactly the bytes written above. The order of the two
  // digests is the one that `signProgram` takes them in.
  return signProgram(join(folder, program), identifier, [sha256(resources), sha256(information)])
}
