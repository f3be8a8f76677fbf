import { createHash } from 'node:crypto'
import {
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs'
import { dirname, join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { parseEnv } from 'node:util'

import { takeFileLock } from '@kavrix/processes'

import { buildValuesOf } from '../app/scripts/build-settings.ts'

const ROOT = join(import.meta.dirname, '..')
const ENV_FILE = join(ROOT, '.env')
const BUILT_AT = join(ROOT, 'app', 'dist', '.built-at')
const BUILD_LOCK = join(ROOT, 'node_modules', '.build-lock')
const SOURCES = ['.env', 'package-lock.json', 'app', 'packages']
const PAGE_SETTING = /^(VITE|SITE)_/
const NO_SOURCES = new Set(['node_modules', 'dist', '__screenshots__'])

const newestChange = (path: string): number => {
  const facts = statSync(path, { throwIfNoEntry: false })
  if (!facts?.isDirectory()) return facts?.mtimeMs ?? 0
  return readdirSync(path)
    .filter((name) => !NO_SOURCES.has(name))
    .reduce((newest, name) => Math.max(newest, newestChange(join(path, name))), facts.mtimeMs)
}

/** Of the environment's settings, which the build bakes in. Some are secret. */
const settingsDigest = (): string => {
  const settings = { ...parseEnv(readFileSync(ENV_FILE, 'utf8')), ...process.env }
  const ofPage = Object.entries(settings)
    .filter(([name]) => PAGE_SETTING.test(name) && name !== 'VITE_CACHE_DIR')
    .sort(([a], [b]) => a.localeCompare(b))
  const baked = JSON.stringify([buildValuesOf(settings), ofPage])
  return createHash('sha256').update(baked).digest('hex')
}

const isUpToDate = (): boolean => {
  if (!existsSync(BUILT_AT)) return false
  const [builtAt, settings] = readFileSync(BUILT_AT, 'utf8').split(' ')
  return (
    settings === settingsDigest() &&
    SOURCES.every((path) => Math.floor(newestChange(join(ROOT, path))) <= Number(builtAt))
  )
}

/** Two builds at once would take each other's files away. A turn ends with its process at the latest. */
const takeTurn = async (): Promise<{ release(): void }> => {
  for (;;) {
    const turn = takeFileLock(BUILD_LOCK)
    if (turn) return turn
    await wait(100)
  }
}

const build = async (): Promise<void> => {
  // A folder that appears during the build would count as a change of the sources around it.
  mkdirSync(dirname(BUILT_AT), { recursive: true })
  // A build that fails half-way must not pass for the one before it.
  rmSync(BUILT_AT, { force: true })
  const startedAt = Date.now()
  process.loadEnvFile(ENV_FILE)
  const settings = settingsDigest()
  // The build tools take long to load, so only a start that needs them does.
  const { buildDesktopApplication } = await import('../app/scripts/build.ts')
  const { buildPage } = await import('../app/scripts/build-page.ts')
  await Promise.all([buildPage(), buildDesktopApplication(process.env)])
  writeFileSync(BUILT_AT, `${startedAt} ${settings}`)
}

/** Builds page, main process and bridge unless nothing has changed since the last time. */
export const buildApplication = async (say: (text: string) => void): Promise<void> => {
  if (isUpToDate()) return
  say('building the application (a few seconds)')
  const turn = await takeTurn()
  try {
    if (!isUpToDate()) await build()
  } finally {
    turn.release()
  }
}
