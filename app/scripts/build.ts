import { existsSync } from 'node:fs'
import { join } from 'node:path'

import { build, type InlineConfig } from 'vite'

import type { BuildValues } from '../src/main/build-values.ts'

const APPLICATION_FOLDER = join(import.meta.dirname, '..')
const WORKSPACE_ENVIRONMENT = join(APPLICATION_FOLDER, '..', '.env')

type Environment = Record<string, string | undefined>

/** The running application reads no environment: what it needs to know is fixed here. */
const buildValuesOf = (environment: Environment): Required<BuildValues> => ({
  webUrl: environment.VITE_WEB_URL ?? '',
  apiBase: environment.VITE_API_BASE ?? '',
  cdnBaseUrl: environment.VITE_CDN_BASE_URL ?? '',
  errorReportDsn: environment.VITE_ERROR_REPORT_DSN ?? '',
  googleDesktopClientId: environment.GOOGLE_DESKTOP_CLIENT_ID ?? '',
  googleDesktopClientSecret: environment.GOOGLE_DESKTOP_CLIENT_SECRET ?? '',
  isMacBuildSigned: environment.CSC_LINK ? 'true' : '',
  minimumVersionUrl: environment.MINIMUM_VERSION_URL ?? '',
  updateFeedUrl: environment.UPDATE_FEED_URL ?? '',
  codeHostUrl: environment.CODE_HOST_URL ?? '',
  googleAuthorizationUrl: environment.GOOGLE_AUTHORIZATION_URL ?? '',
  googleTokenUrl: environment.GOOGLE_TOKEN_URL ?? '',
})

const bundleOf = (outputFolder: string, fileName: string): InlineConfig => ({
  configFile: false,
  envDir: false,
  root: APPLICATION_FOLDER,
  logLevel: 'warn',
  publicDir: false,
  build: {
    outDir: outputFolder,
    emptyOutDir: false,
    sourcemap: true,
    minify: false,
    rolldownOptions: { output: { entryFileNames: fileName, codeSplitting: false } },
  },
})

const buildMainProcess = (outputFolder: string, values: BuildValues): Promise<unknown> => {
  const bundle = bundleOf(outputFolder, 'main.js')
  return build({
    ...bundle,
    define: { KAVRIX_BUILD_VALUES: JSON.stringify(values) },
    ssr: { noExternal: true },
    build: { ...bundle.build, target: 'node24', ssr: 'src/main/main.ts' },
  })
}

const buildBridgeScript = (outputFolder: string): Promise<unknown> => {
  const bundle = bundleOf(outputFolder, 'bridge.js')
  const entry = 'src/preload/bridge-script.ts'
  return build({
    ...bundle,
    build: { ...bundle.build, target: 'esnext', lib: { entry, formats: ['iife'], name: 'bridge' } },
  })
}

export const buildDesktopApplication = async (
  environment: Environment,
  outputFolder: string = join(APPLICATION_FOLDER, 'dist'),
): Promise<void> => {
  await Promise.all([
    buildMainProcess(outputFolder, buildValuesOf(environment)),
    buildBridgeScript(outputFolder),
  ])
}

if (import.meta.main) {
  if (existsSync(WORKSPACE_ENVIRONMENT)) process.loadEnvFile(WORKSPACE_ENVIRONMENT)
  await buildDesktopApplication(process.env)
}
