import { pathToFileURL } from 'node:url'

import { build } from 'vite'

import { PAGE_FOLDER } from '../vite.config.ts'

export type PageBuild = {
  outputFolder?: string
  /** Values that the page reads from its build, such as VITE_API_BASE. */
  settings?: Readonly<Record<string, string>>
}

/** Builds the page and answers with the folder that holds it. */
export async function buildPage({
  outputFolder = PAGE_FOLDER,
  settings = {},
}: PageBuild = {}): Promise<string> {
  Object.assign(process.env, settings)
  await build({
    configFile: new URL('../vite.config.ts', import.meta.url).pathname,
    logLevel: 'warn',
    build: { outDir: outputFolder },
  })
  return outputFolder
}

if (import.meta.url === pathToFileURL(process.argv[1] ?? '').href) {
  console.log(`The page is in ${await buildPage()}`)
}
