import tailwindcss from '@tailwindcss/vite'
import { playwright } from '@vitest/browser-playwright'
import { defineConfig } from 'vitest/config'

import { mediaCommands } from './packages/desktop-media/src/testing/browser-commands.ts'
import { CHROMIUM_NAMES, findProgram } from './scripts/programs.ts'

const IGNORED = ['**/node_modules/**', '**/dist/**', 'kavrix/**']

// Named here so that the first test to import one does not reload the page under the others.
const BROWSER_LIBRARIES = [
  'react',
  'react-dom',
  'react-dom/client',
  'react/jsx-runtime',
  'react/jsx-dev-runtime',
  'react-router',
  'react-router/dom',
  '@tanstack/react-query',
  '@tanstack/react-virtual',
  'i18next',
  'react-i18next',
  'kavrix-desktop > nuqs',
  'kavrix-desktop > nuqs/adapters/react-router/v8',
  'zod',
  '@base-ui/react/accordion',
  '@base-ui/react/avatar',
  '@base-ui/react/checkbox',
  '@base-ui/react/collapsible',
  '@base-ui/react/dialog',
  '@base-ui/react/drawer',
  '@base-ui/react/menu',
  '@base-ui/react/meter',
  '@base-ui/react/popover',
  '@base-ui/react/preview-card',
  '@base-ui/react/progress',
  '@base-ui/react/radio',
  '@base-ui/react/radio-group',
  '@base-ui/react/select',
  '@base-ui/react/separator',
  '@base-ui/react/slider',
  '@base-ui/react/switch',
  '@base-ui/react/tabs',
  '@base-ui/react/tooltip',
  'tailwind-merge',
  'tailwind-variants/lite',
  '@radix-ui/react-slot',
  'sonner',
  'lucide-react',
  'react-day-picker',
  'date-fns',
  'react-dropzone',
  '@sentry/browser',
  '@react-oauth/google',
  'hash-wasm',
  'mediabunny',
]

export default defineConfig({
  // Runs side by side in one checkout must not share a cache that either may rewrite.
  cacheDir: process.env.VITE_CACHE_DIR,
  test: {
    // Polls end with their condition; the limit only says when a busy machine has failed.
    expect: { poll: { timeout: 15_000 } },
    projects: [
      {
        extends: true,
        test: {
          name: 'node',
          include: ['{app,packages,project-import,scripts}/**/*.test.ts'],
          exclude: [...IGNORED, '**/*.browser.test.ts'],
          testTimeout: 30_000,
          hookTimeout: 60_000,
        },
      },
      {
        extends: true,
        plugins: [tailwindcss()],
        optimizeDeps: { include: BROWSER_LIBRARIES },
        test: {
          name: 'chromium',
          include: ['{app,packages}/**/*.browser.test.{ts,tsx}'],
          exclude: IGNORED,
          testTimeout: 60_000,
          browser: {
            enabled: true,
            headless: true,
            screenshotFailures: false,
            commands: mediaCommands,
            provider: playwright({
              launchOptions: {
                executablePath: findProgram(...CHROMIUM_NAMES),
                args: [
                  '--use-angle=swiftshader',
                  '--enable-unsafe-swiftshader',
                  '--autoplay-policy=no-user-gesture-required',
                  '--disable-background-networking',
                ],
              },
            }),
            instances: [{ browser: 'chromium' }],
          },
        },
      },
      {
        extends: true,
        test: {
          name: 'application',
          include: ['e2e/**/*.test.ts'],
          exclude: IGNORED,
          fileParallelism: false,
          testTimeout: 90_000,
          hookTimeout: 120_000,
        },
      },
    ],
  },
})
