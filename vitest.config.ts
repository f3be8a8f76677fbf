import { availableParallelism } from 'node:os'

import { CHROMIUM_NAMES } from '@kavrix/desktop-shell'
import { findProgram } from '@kavrix/processes'
import tailwindcss from '@tailwindcss/vite'
import { playwright } from '@vitest/browser-playwright'
import { defineConfig, type TestProjectInlineConfiguration } from 'vitest/config'

import { mediaCommands } from './packages/desktop-media/src/testing/browser-commands.ts'
import { webFontsPlugin } from './packages/local-service/src/testing/web-fonts-plugin.ts'

const IGNORED = ['**/node_modules/**', '**/dist/**', 'kavrix/**']

/** A browser, and so a graphics process, for each: a single one would hold up all. */
const inChromium = (
  name: string,
  folder: string,
  exceptFor: string[] = [],
): TestProjectInlineConfiguration => ({
  extends: true,
  plugins: [tailwindcss(), webFontsPlugin()],
  // Met only in the middle of a run, these would reload the page under the other tests.
  optimizeDeps: {
    include: [
      '@mediabunny/aac-encoder',
      '@vladmandic/human',
      'color-name',
      'hash-wasm',
      'mediabunny',
      'posthog-js',
    ],
  },
  test: {
    name: `chromium-${name}`,
    include: [`${folder}/**/*.browser.test.{ts,tsx}`],
    exclude: [...IGNORED, ...exceptFor],
    testTimeout: 180_000,
    hookTimeout: 180_000,
    browser: {
      enabled: true,
      headless: true,
      // The first page waits for the tests of every other project to be read.
      connectTimeout: 300_000,
      screenshotFailures: false,
      // Most of what a test file would load. Errors still name the lines of our own code.
      dependencySourcemaps: false,
      commands: mediaCommands,
      provider: playwright({
        launchOptions: {
          executablePath: findProgram(...CHROMIUM_NAMES),
          args: [
            '--use-angle=swiftshader',
            '--enable-unsafe-swiftshader',
            '--autoplay-policy=no-user-gesture-required',
            '--disable-background-networking',
            '--use-fake-device-for-media-stream',
            '--use-fake-ui-for-media-stream',
          ],
        },
      }),
      instances: [{ browser: 'chromium' }],
    },
  },
})

export default defineConfig({
  // Runs side by side in one checkout must not share a cache that either may rewrite.
  cacheDir: process.env.VITE_CACHE_DIR,
  test: {
    // Polls end with their condition; the limit only says when a busy machine has failed.
    expect: { poll: { timeout: 60_000 } },
    // Node and Chromium run side by side, and many of their tests start programs of their own.
    maxWorkers: Math.ceil(availableParallelism() * 0.6),
    projects: [
      {
        extends: true,
        test: {
          name: 'node',
          include: ['{app,packages,scripts}/**/*.test.ts'],
          exclude: [...IGNORED, '**/*.browser.test.ts'],
          testTimeout: 300_000,
          hookTimeout: 300_000,
        },
      },
      inChromium('engine', 'packages'),
      inChromium('editor', 'app/renderer/{editor,clip-tools}'),
      inChromium('page', 'app', ['app/renderer/{editor,clip-tools}/**']),
      {
        extends: true,
        test: {
          name: 'application',
          include: ['e2e/**/*.test.ts'],
          exclude: IGNORED,
          // Each opens the application on a display and a service of its own, which keep about two
          // processors busy.
          maxWorkers: Math.ceil(availableParallelism() / 3),
          sequence: { groupOrder: 1 },
          testTimeout: 300_000,
          hookTimeout: 300_000,
        },
      },
    ],
  },
})
