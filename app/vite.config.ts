import { fileURLToPath } from 'node:url'

import tailwindcss from '@tailwindcss/vite'
import react from '@vitejs/plugin-react'
import { defineConfig } from 'vite'

import { pageDocuments } from './scripts/page-documents.ts'
import { translationCatalogs } from './scripts/translation-catalogs.ts'

const folder = (path: string) => fileURLToPath(new URL(path, import.meta.url))

export const PAGE_FOLDER = folder('../kavrix/build-desktop/client')

export default defineConfig({
  root: folder('renderer'),
  publicDir: folder('renderer/public'),
  envDir: folder('..'),
  plugins: [
    react(),
    tailwindcss(),
    translationCatalogs(folder('renderer/locales')),
    pageDocuments(folder('renderer/foundation/boot/start-document.tsx')),
  ],
  build: {
    outDir: PAGE_FOLDER,
    emptyOutDir: true,
    target: 'chrome140',
    modulePreload: { polyfill: false },
    // Fonts and pictures stay files: the page's policy lets styles take them from there.
    assetsInlineLimit: 0,
    reportCompressedSize: false,
    rolldownOptions: { input: folder('renderer/foundation/boot/main.ts') },
  },
})
