// Runs on the machine's own Node, before anything is installed: plain JavaScript, Node's modules only.
import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { accessSync, constants, existsSync, readFileSync, writeFileSync } from 'node:fs'
import { delimiter, dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'

const ROOT = dirname(dirname(fileURLToPath(import.meta.url)))
const LOCK_FILE = join(ROOT, 'package-lock.json')
const INSTALLED_LOCK = join(ROOT, 'node_modules', '.installed-lock')
const OLDEST_NODE = 20

/** Each Debian package with something that only it brings: a program on PATH or a file. */
const DEBIAN_PACKAGES = [
  {
    name: 'chromium',
    programs: ['chromium', 'chromium-browser'],
  },
  { name: 'ffmpeg', programs: ['ffmpeg'] },
  { name: 'yad', programs: ['yad'] },
  { name: 'zenity', programs: ['zenity'] },
  { name: 'openbox', programs: ['openbox'] },
  { name: 'xdotool', programs: ['xdotool'] },
  { name: 'xdg-utils', programs: ['xdg-open'] },
  { name: 'xvfb', programs: ['Xvfb'] },
  { name: 'yt-dlp', programs: ['yt-dlp'] },
  { name: 'fonts-liberation', file: '/usr/share/fonts/truetype/liberation' },
  { name: 'fonts-noto-color-emoji', file: '/usr/share/fonts/truetype/noto/NotoColorEmoji.ttf' },
  { name: 'fonts-wqy-microhei', file: '/usr/share/fonts/truetype/wqy/wqy-microhei.ttc' },
]

const say = (text) => console.log(`Kavrix: ${text}`)

const stop = (text) => {
  console.error(`Kavrix: ${text}`)
  process.exit(1)
}

const isOnPath = (program) =>
  (process.env.PATH ?? '').split(delimiter).some((folder) => {
    try {
      accessSync(join(folder, program), constants.X_OK)
      return true
    } catch {
      return false
    }
  })

const run = (command, args, environment = {}) =>
  spawnSync(command, args, {
    cwd: ROOT,
    stdio: ['ignore', 'inherit', 'inherit'],
    env: { ...process.env, ...environment },
  }).status === 0

const isMissing = ({ programs, file }) => (file ? !existsSync(file) : !programs.some(isOnPath))

const installDebianPackages = () => {
  if (process.platform !== 'linux') return
  const missing = DEBIAN_PACKAGES.filter(isMissing).map(({ name }) => name)
  if (missing.length === 0) return
  const list = missing.join(' ')
  const manual = `please install these programs, then run the command again: ${list}`
  if (!isOnPath('apt-get')) stop(manual)
  const asRoot = process.getuid?.() === 0 ? [] : ['sudo']
  if (asRoot.length > 0 && !isOnPath('sudo')) stop(manual)
  say(`installing ${list} (once, about a minute)`)
  const aptGet = (...args) => {
    const [command, ...rest] = [...asRoot, 'apt-get', ...args]
    return run(command, rest, { DEBIAN_FRONTEND: 'noninteractive' })
  }
  aptGet('update', '-qq')
  if (!aptGet('install', '-y', '-qq', '--no-install-recommends', ...missing)) stop(manual)
}

const lockDigest = () => createHash('sha256').update(readFileSync(LOCK_FILE)).digest('hex')

const installNpmPackages = () => {
  const digest = lockDigest()
  if (existsSync(INSTALLED_LOCK) && readFileSync(INSTALLED_LOCK, 'utf8') === digest) return
  say('installing the npm packages (once, about a minute)')
  if (!run('npm', ['ci', '--no-audit', '--no-fund', '--loglevel=error'])) {
    stop('the npm packages could not be installed; check the network, then run the command again')
  }
  writeFileSync(INSTALLED_LOCK, digest)
}

if (Number(process.versions.node.split('.')[0]) < OLDEST_NODE) {
  stop(`Node ${OLDEST_NODE} or later is needed; this is ${process.version}`)
}
installDebianPackages()
installNpmPackages()
