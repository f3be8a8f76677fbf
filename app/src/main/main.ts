/*
 * Starts the main process: it reads the values built into the app, finds out whether it runs from
 * a checkout, creates the desktop platform and hands it over together with the settings. The
 * settings come first because an invalid value ends the process with code 1 before a platform
 * exists.
 */
import { existsSync } from 'node:fs'
import { join } from 'node:path'

import { createDesktopPlatform } from '@kavrix/desktop-shell'
import { z } from 'zod'

import manifest from '../../package.json' with { type: 'json' }
import { APP_HOST, APP_SCHEME } from '../shared/app-origin.ts'
import { rendererDirectory } from './app-scheme/renderer-directory.ts'
import { bakedBuildValues } from './build-values.ts'
import { desktopConfig, serviceOriginsOf } from './desktop-config.ts'
import { developmentSwitchesOf } from './development-switches.ts'
import { outsideAddresses } from './outside-addresses.ts'
import { startMainProcess } from './start-up.ts'

const BUILD_FOLDER = import.meta.dirname
/**
 * The build lies one level below the application: `/application/dist` gives `/application`.
 */
const APPLICATION_FOLDER = join(BUILD_FOLDER, '..')

/**
 * Both objects are made from the same values, and a failure of either ends the process. Schema
 * errors are printed in readable form, others as plain text.
 */
const settingsOfThisBuild = () => {
  const values = bakedBuildValues()
  try {
    return { config: desktopConfig(values), addresses: outsideAddresses(values) }
  } catch (error) {
    const report = error instanceof z.ZodError ? z.prettifyError(error) : String(error)
    console.error(`Kavrix was built with an invalid value: ${report}`)
    process.exit(1)
  }
}

const { config, addresses } = settingsOfThisBuild()

// Only a checkout holds the sources beside the build.
const isPackaged = !existsSync(join(APPLICATION_FOLDER, 'src'))
/**
 * A packaged app passes an empty list, so switches on its command line don't count here. A switch
 * that is absent leaves the built-in address in place.
 */
const {
  webUrl = config.webUrl,
  codeHostUrl = addresses.codeHostUrl,
  ...serviceOnThisComputer
} = developmentSwitchesOf(isPackaged ? [] : process.argv)

/** Out of a checkout, a link has to start the local service as well. */
const entryScript = isPackaged
  ? join(BUILD_FOLDER, 'main.js')
  : join(APPLICATION_FOLDER, '..', 'scripts', 'start.ts')

/**
 * The remaining switches are spread last and so win over fields of the same name. The set removes
 * origins that several services share.
 */
const platform = createDesktopPlatform({
  productName: manifest.productName,
  version: manifest.version,
  isPackaged,
  folder: APPLICATION_FOLDER,
  arguments: process.argv,
  icon: join(
    rendererDirectory({ isPackaged, folder: APPLICATION_FOLDER }),
    'brand/maskable-192x192.png',
  ),
  page: { scheme: APP_SCHEME, host: APP_HOST },
  servicesOfPage: [...new Set(serviceOriginsOf(config))],
  ...serviceOnThisComputer,
})

await startMainProcess(platform, {
  config: { ...config, webUrl },
  addresses: { ...addresses, codeHostUrl },
  entryScript,
  bridgeScript: join(BUILD_FOLDER, 'bridge.js'),
})
