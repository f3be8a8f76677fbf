import { join } from 'node:path'

import { build } from 'vite'

/** Builds the page into the folder that the unpackaged application serves, or into another one. */
export async function buildPage(outputFolder?: string): Promise<void> {
  await build({
    configFile: join(import.meta.dirname, '../vite.config.ts'),
    logLevel: 'warn',
    build: { outDir: outputFolder },
  })
}

if (import.meta.main) await buildPage()
