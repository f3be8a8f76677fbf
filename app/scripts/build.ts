/*
 * Bundles the main process and the bridge script of the desktop application with Vite, each into
 * one file of the same folder. `bundleOf` holds the settings they share, and the build values go
 * into the main process alone.
 */
import { existsSync } from 'node:fs'
import { join } from 'node:path'

import { build, type InlineConfig } from 'vite'

import type { BuildValues } from '../src/main/build-values.ts'
import { type BuildSettings, buildValuesOf } from './build-settings.ts'

const APPLICATION_FOLDER = join(import.meta.dirname, '..')
const WORKSPACE_ENVIRONMENT = join(APPLICATION_FOLDER, '..', '.env')

/**
 * Both builds write to one folder at the same time, so neither may empty it. `configFile` is off
 * to keep the page's own configuration out.
 */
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
  // `define` puts the values into the code as a literal, and `noExternal` bundles the packages
  // too. `bundle.build` is spread again because the outer spread is shallow and would lose its
  // settings.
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
  environment: BuildSettings,
  outputFolder: string = join(APPLICATION_FOLDER, 'dist'),
): Promise<void> => {
  await Promise.all([
    buildMainProcess(outputFolder, buildValuesOf(environment)),
    buildBridgeScript(outputFolder),
  ])
}

if (import.meta.main) {
  // Variables that are already set win over those in the file.
  if (existsSync(WORKSPACE_ENVIRONMENT)) process.loadEnvFile(WORKSPACE_ENVIRONMENT)
  await buildDesktopApplication(process.env)
}
