import { execFile } from 'node:child_process'
import { copyFile, mkdir, readFile, symlink, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { promisify } from 'node:util'

import { temporaryFolder } from '@kavrix/desktop-media/testing'
import { findProgram } from '@kavrix/processes'
import { expect, test } from 'vitest'

const run = promisify(execFile)

const PROGRAMS =
  'apt-get chromium ffmpeg npm npx openbox xdg-open xdotool Xvfb yad yt-dlp zenity'.split(' ')

/**
 * Sets up a computer whose programs do nothing, or what these shell scripts say; one without a script
 * is missing. `calls` has a line for every start of one.
 */
const setUpComputerWith = async (scripts: Record<string, string | undefined>) => {
  const root = await temporaryFolder()
  const bin = join(root, 'bin')
  await Promise.all(['bin', 'scripts', 'node_modules'].map((name) => mkdir(join(root, name))))
  const setUp = join(root, 'scripts', 'set-up.mjs')
  await copyFile(join(import.meta.dirname, 'set-up.mjs'), setUp)
  await writeFile(join(root, 'package-lock.json'), '{}')
  await Promise.all(['sh', 'env'].map((name) => symlink(findProgram(name)!, join(bin, name))))
  const write = (name: string, script: string) =>
    writeFile(join(bin, name), `#!/bin/sh\n${script}\n`, { mode: 0o755 })
  // The real one passes on as little.
  await write('sudo', 'exec env -i "PATH=$PATH" "$@"')
  for (const [name, script] of Object.entries({
    ...Object.fromEntries(PROGRAMS.map((program) => [program, ''])),
    ...scripts,
  })) {
    if (script !== undefined) await write(name, `echo "${name} $*" >> ${root}/calls\n${script}`)
  }
  const { stdout, stderr } = await run(process.execPath, [setUp], { env: { PATH: bin } })
  const calls = (await readFile(join(root, 'calls'), 'utf8')).trim().split('\n')
  return { stdout, stderr, calls }
}

const CI = 'ci --include=dev --ignore-scripts=false --no-audit --no-fund --loglevel=error'

test.each([
  ['9.2.0', `npx --yes npm@10 ${CI}`],
  ['9.5.0', `npm ${CI}`],
  ['12.2.0', `npm ${CI}`],
])('npm %s installs the packages by "%s"', async (version, expected) => {
  const npm = `[ "$1" != --version ] || echo ${version}`
  const { calls } = await setUpComputerWith({ npm })
  expect(calls.at(-1)).toBe(expected)
})

test('programs are installed without questions, after a computer that updates itself', async () => {
  const aptGet = `
    [ "$DEBIAN_FRONTEND" = noninteractive ] || exit 1
    [ "$1" = install ] || exit 0
    [ -e "$0.free" ] && exit 0
    : > "$0.free"
    echo 'E: Could not get lock /var/lib/dpkg/lock-frontend. It is held by process 7' >&2
    exit 100`
  const { stdout, calls } = await setUpComputerWith({ 'apt-get': aptGet, yad: undefined })
  expect(stdout).toContain('another program is installing')
  expect(calls.filter((call) => /^apt-get install .* yad/.test(call))).toHaveLength(2)
})
