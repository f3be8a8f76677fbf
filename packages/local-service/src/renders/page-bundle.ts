import { join } from 'node:path'

export const PAGE_SCRIPT = 'render.js'

/** The files of the render page, by name. */
export type PageBundle = ReadonlyMap<string, string | Uint8Array>

let bundle: Promise<PageBundle> | undefined

/** Made from the engine's sources when the first render asks for it, so it is never out of date. */
export function openPageBundle(): Promise<PageBundle> {
  bundle ??= buildPage().catch((error: unknown) => {
    bundle = undefined
    throw error
  })
  return bundle
}

async function buildPage(): Promise<PageBundle> {
  const { build } = await import('vite')
  const built = await build({
    configFile: false,
    envDir: false,
    publicDir: false,
    root: import.meta.dirname,
    base: './',
    logLevel: 'error',
    build: {
      write: false,
      minify: false,
      target: 'esnext',
      modulePreload: false,
      assetsInlineLimit: 0,
      reportCompressedSize: false,
      rolldownOptions: {
        input: join(import.meta.dirname, 'page', 'render.page.ts'),
        output: { entryFileNames: PAGE_SCRIPT },
      },
    },
  })
  const files = [built].flat().flatMap((result) => ('output' in result ? result.output : []))
  return new Map(files.map((file) => [file.fileName, 'code' in file ? file.code : file.source]))
}
