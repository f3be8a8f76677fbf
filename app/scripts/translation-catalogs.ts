import { readdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'

import type { Plugin } from 'vite'

/** Puts every translation file into the page's folder, where the page asks for it by its path. */
export function translationCatalogs(folder: string): Plugin {
  return {
    name: 'kavrix-translation-catalogs',
    apply: 'build',
    async generateBundle() {
      const files = await readdir(folder, { recursive: true })
      for (const file of files.filter((name) => name.endsWith('.json'))) {
        const catalog: unknown = JSON.parse(await readFile(join(folder, file), 'utf8'))
        this.emitFile({
          type: 'asset',
          fileName: `locales/${file.replaceAll('\\', '/')}`,
          source: JSON.stringify(catalog),
        })
      }
    },
  }
}
