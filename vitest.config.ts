import { defineConfig } from 'vitest/config'
import { BaseSequencer, type TestSpecification } from 'vitest/node'

/** They take a minute and more: begun last, each would go on alone at the end. */
const longest = [
  'presentations/pptx-import/likeness.test.ts',
  'presentations/pdf-elements.test.ts',
  'output/live-output.test.ts',
  'console/service.test.ts',
  'desktop/shell/chromium/lifecycle.test.ts',
]

class LongestFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    const isLong = ({ moduleId }: TestSpecification) => longest.some(name => moduleId.endsWith(name))
    const sorted = await super.sort(files)
    return [...sorted.filter(isLong), ...sorted.filter(file => !isLong(file))]
  }
}

export default defineConfig({
  test: {
    include: ['**/*.test.ts'],
    exclude: ['node_modules/**', 'build/**'],
    // One process, and with it one browser, serves many files. The set-up keeps them apart.
    isolate: false,
    setupFiles: ['testing/setup.ts'],
    // Most files keep a browser busy, which takes a bit more than one core.
    maxWorkers: '75%',
    sequence: { sequencer: LongestFirst },
    testTimeout: 90_000,
    hookTimeout: 120_000,
    // A busy machine starts a browser slowly.
    expect: { poll: { timeout: 30_000 } },
  },
})
