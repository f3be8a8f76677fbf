import { join } from 'node:path'

import { build } from 'vite'

/** Builds the page into the folder that the unpackaged application serves, or into another one. */
export async function buildPage(outputFolder?: string): Promise<void> {
  // Vite makes a development build wherever this says anything else, as it does in a test run.
  process.env.NODE_ENV = 'production'
  await build({
    configFile: join(import.meta.dirname, '../vite.config.ts'),
    logLevel: 'warn',
    build: { outDir: outputFolder },
  })
}

if (import.meta.main) await buildPage()
