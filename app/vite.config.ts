/*
 * Configures the Vite build of the desktop pages, from the sources in `renderer` to the client
 * folder of the desktop build.
 */
import { join } from 'node:path'

import tailwindcss from '@tailwindcss/vite'
import react from '@vitejs/plugin-react'
import { defineConfig, loadEnv } from 'vite'

import { checkedSettings } from './scripts/checked-settings.ts'
import { pageDocuments } from './scripts/page-documents.ts'
import { translationCatalogs } from './scripts/translation-catalogs.ts'

const WORKSPACE = join(import.meta.dirname, '..')
const PAGE_SOURCES = join(import.meta.dirname, 'renderer')

/**
 * The root is the page folder, so the environment files of the workspace have to be named by
 * `envDir`. The output lies outside that root, where Vite empties a folder only when told to.
 * `loadEnv` reads just the variables that begin with `SITE_`.
 */
export default defineConfig(({ mode }) => ({
  root: PAGE_SOURCES,
  publicDir: join(PAGE_SOURCES, 'public'),
  envDir: WORKSPACE,
  plugins: [
    checkedSettings(join(PAGE_SOURCES, 'foundation/configuration/build-environment.ts')),
    react(),
    tailwindcss(),
    translationCatalogs(join(PAGE_SOURCES, 'locales')),
    pageDocuments({
      startDocumentModule: join(PAGE_SOURCES, 'boot/start-document.tsx'),
      siteVerificationCode: loadEnv(mode, WORKSPACE, 'SITE_').SITE_VERIFICATION_CODE ?? '',
    }),
  ],
  build: {
    outDir: join(WORKSPACE, 'kavrix/build-desktop/client'),
    emptyOutDir: true,
    target: 'chrome140',
    modulePreload: { polyfill: false },
    assetsInlineLimit: 0,
    chunkSizeWarningLimit: 1000,
    rolldownOptions: { input: join(PAGE_SOURCES, 'boot/main.ts') },
  },
}))
