import { defineConfig } from 'vitest/config'

export default defineConfig({
  test: {
    include: ['**/*.test.ts'],
    exclude: ['node_modules/**', 'build/**'],
    testTimeout: 30_000,
    hookTimeout: 60_000,
    // A busy machine starts a browser slowly.
    expect: { poll: { timeout: 10_000 } },
  },
})
