import { type Plugin, type Rolldown, runnerImport } from 'vite'

import type { PageAssets } from '../renderer/boot/page-assets.ts'

const INTERFACE_FONT = /plus-jakarta-sans-latin-wght-normal[^/]*\.woff2$/

type StartDocumentModule = { renderStartDocument: (assets: PageAssets) => string }

export type PageDocumentsOptions = { startDocumentModule: string; siteVerificationCode: string }

/** Renders the start document around what the build has made of the page's entry. */
export function pageDocuments({
  startDocumentModule,
  siteVerificationCode,
}: PageDocumentsOptions): Plugin {
  return {
    name: 'kavrix-page-documents',
    apply: 'build',
    enforce: 'post',
    async generateBundle(_options, bundle) {
      const { module } = await runnerImport<StartDocumentModule>(startDocumentModule)
      const source = module.renderStartDocument(pageAssetsOf(bundle))
      this.emitFile({ type: 'asset', fileName: 'index.html', source })
      this.emitFile({
        type: 'asset',
        fileName: 'BingSiteAuth.xml',
        source: siteVerification(siteVerificationCode),
      })
    },
  }
}

function pageAssetsOf(bundle: Rolldown.OutputBundle): PageAssets {
  const files = Object.values(bundle)
  const entry = files.find((file) => file.type === 'chunk' && file.isEntry)
  if (entry?.type !== 'chunk') throw new Error('The build has no entry')
  const modules = staticImportsOf(entry, bundle)
  const stylesheets = [entry, ...modules].flatMap((chunk) => [
    ...(chunk.viteMetadata?.importedCss ?? []),
  ])
  const address = (fileName: string) => `/${fileName}`
  return {
    entry: address(entry.fileName),
    modules: modules.map((chunk) => address(chunk.fileName)),
    stylesheets: [...new Set(stylesheets)].map(address),
    font: files
      .map((file) => file.fileName)
      .filter((name) => INTERFACE_FONT.test(name))
      .map(address)[0],
  }
}

/** All that must arrive before the entry can run, so that it is fetched side by side. */
function staticImportsOf(
  entry: Rolldown.OutputChunk,
  bundle: Rolldown.OutputBundle,
): Rolldown.OutputChunk[] {
  const found = new Set<Rolldown.OutputChunk>()
  const visit = (chunk: Rolldown.OutputChunk) => {
    for (const name of chunk.imports) {
      const imported = bundle[name]
      if (imported?.type !== 'chunk' || found.has(imported)) continue
      found.add(imported)
      visit(imported)
    }
  }
  visit(entry)
  return [...found]
}

function siteVerification(code: string): string {
  return `<?xml version="1.0"?>\n<users>\n  <user>${code}</user>\n</users>\n`
}
