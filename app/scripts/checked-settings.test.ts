/*
 * Checks that Vite's configuration refuses a malformed setting and names it in the error.
 */
import { join } from 'node:path'

import { resolveConfig } from 'vite'
import { afterEach, expect, test, vi } from 'vitest'

const configFile = join(import.meta.dirname, '../vite.config.ts')

afterEach(() => vi.unstubAllEnvs())

test('a mistyped setting ends the build, which names it', async () => {
  // Resolving first without the stub shows that the later failure comes from the stubbed value.
  await expect(resolveConfig({ configFile }, 'build')).resolves.toBeDefined()
  vi.stubEnv('VITE_API_BASE', 'my-service.example')
  await expect(resolveConfig({ configFile }, 'build')).rejects.toThrow(
    'Missing or invalid environment variables: VITE_API_BASE',
  )
})
