import { defineConfig } from 'vitest/config'

export default defineConfig({
  test: {
    include: ['**/*.test.ts'],
    exclude: ['node_modules/**', 'build/**'],
    // Many files run browsers of several processes each, and wait for them as an operator would.
    maxWorkers: '50%',
    testTimeout: 90_000,
    hookTimeout: 120_000,
    // A busy machine starts a browser slowly.
    expect: { poll: { timeout: 30_000 } },
  },
})
