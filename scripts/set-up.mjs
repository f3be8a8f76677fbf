// Runs on the machine's own Node, before anything is installed: plain JavaScript, Node's modules only.
import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { accessSync, constants, existsSync, readFileSync, writeFileSync } from 'node:fs'
import { delimiter, dirname, join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { fileURLToPath } from 'node:url'

const ROOT = dirname(dirname(fileURLToPath(import.meta.url)))
const LOCK_FILE = join(ROOT, 'package-lock.json')
const INSTALLED_LOCK = join(ROOT, 'node_modules', '.installed-lock')
/** The Node that everything else runs on; it comes last, by a script of its package. */
const OWN_NODE = join(ROOT, 'node_modules', 'node', 'bin', 'node')
const OLDEST_NODE = 20
const IS_SUPERUSER = process.getuid?.() === 0
const LONGEST_WAIT_MINUTES = 10

/** Each Debian package with something that only it brings: a program on PATH or a file. */
const DEBIAN_PACKAGES = [
  {
    name: 'chromium',
    programs: ['chromium', 'chromium-browser'],
  },
  // Without it the browser refuses ordinary users where they may not isolate programs themselves.
  ...(IS_SUPERUSER ? [] : [{ name: 'chromium-sandbox', file: '/usr/lib/chromium/chrome-sandbox' }]),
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

const isMissing = ({ programs, file }) => (file ? !existsSync(file) : !programs.some(isOnPath))

/**
 * One command, so that a password is asked for once. What apt complains of comes back to be read; all
 * else is seen at once, the question for the password included.
 */
const INSTALL_SCRIPT = `
exec 3>&1 1>&2 2>&3
apt-get update -qq
apt-get install -y -qq --no-install-recommends "$@"`

const installWithApt = async (packages) => {
  const asRoot = IS_SUPERUSER ? [] : ['sudo']
  // By itself sudo passes none of these on.
  const settings = ['env', 'DEBIAN_FRONTEND=noninteractive', 'LC_ALL=C.UTF-8']
  const shell = ['sh', '-c', INSTALL_SCRIPT, 'sh', ...packages]
  const [command, ...args] = [...asRoot, ...settings, ...shell]
  const install = () => spawnSync(command, args, { stdio: ['ignore', 'pipe', 'inherit'] })
  const isBusy = ({ status, stdout }) => status !== 0 && /could not get lock/i.test(stdout)

  let result = install()
  // A new computer updates itself for some minutes.
  if (isBusy(result)) {
    say(`another program is installing; waiting for it (up to ${LONGEST_WAIT_MINUTES} minutes)`)
  }
  const giveUpAt = Date.now() + LONGEST_WAIT_MINUTES * 60_000
  while (isBusy(result) && Date.now() < giveUpAt) {
    await wait(5000)
    result = install()
  }
  process.stderr.write(result.stdout)
  return result.status === 0
}

const installDebianPackages = async () => {
  if (process.platform !== 'linux') return
  const missing = DEBIAN_PACKAGES.filter(isMissing).map(({ name }) => name)
  if (missing.length === 0) return
  const list = missing.join(' ')
  const manual = `please install these programs, then run the command again: ${list}`
  if (!isOnPath('apt-get')) stop(manual)
  if (!IS_SUPERUSER && !isOnPath('sudo')) stop(manual)
  say(`installing ${list} (once, about a minute)`)
  if (!(await installWithApt(missing))) stop(manual)
}

const lockDigest = () => createHash('sha256').update(readFileSync(LOCK_FILE)).digest('hex')

/** Debian's own npm may be too old to read the overrides in package.json. */
const npmCommand = () => {
  const { stdout } = spawnSync('npm', ['--version'], { encoding: 'utf8' })
  const [major, minor] = (stdout ?? '').split('.').map(Number)
  return major < 9 || (major === 9 && minor < 5) ? ['npx', '--yes', 'npm@10'] : ['npm']
}

const installNpmPackages = () => {
  const digest = lockDigest()
  const isInstalled = existsSync(INSTALLED_LOCK) && existsSync(OWN_NODE)
  if (isInstalled && readFileSync(INSTALLED_LOCK, 'utf8') === digest) return
  say('installing the npm packages (once, about a minute)')
  const [command, ...args] = npmCommand()
  // A person may have settings that leave out tools or scripts, and the own Node is both.
  const settings = ['--include=dev', '--ignore-scripts=false', '--no-audit', '--no-fund']
  const install = [...args, 'ci', ...settings, '--loglevel=error']
  const { status } = spawnSync(command, install, {
    cwd: ROOT,
    stdio: ['ignore', 'inherit', 'inherit'],
  })
  if (status !== 0) {
    stop('npm could not install the packages, and says why above; then run the command again')
  }
  writeFileSync(INSTALLED_LOCK, digest)
}

if (Number(process.versions.node.split('.')[0]) < OLDEST_NODE) {
  stop(`Node ${OLDEST_NODE} or later is needed; this is ${process.version}`)
}
await installDebianPackages()
installNpmPackages()
