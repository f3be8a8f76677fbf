import { execFile } from 'node:child_process'
import { mkdir } from 'node:fs/promises'
import { homedir } from 'node:os'
import { join } from 'node:path'
import { promisify } from 'node:util'

import { writeWhenChanged } from '../write-when-changed.ts'

/**
 * The simplest openers split a command at its blanks and take quotes for letters. So the entry names
 * one file, whose path is plain wherever the person's own folder has a plain name.
 */
const launcherOf = (command: readonly string[]): string => {
  const quotedForShell = command.map((argument) => `'${argument.replaceAll("'", `'\\''`)}'`)
  return `#!/bin/sh\nexec ${quotedForShell.join(' ')} "$@"\n`
}

const quoted = (argument: string): string => {
  const text = argument.replaceAll('%', '%%')
  if (/^[\p{L}\p{N}_%+,./:=@-]+$/u.test(text)) return text
  // Escapes for the quotes first; the file format then has escapes of its own around them.
  return `"${text.replace(/["`$\\]/g, '\\$&').replaceAll('\\', '\\\\')}"`
}

export type SchemeRegistration = {
  scheme: string
  productName: string
  command: readonly string[]
  /** By these two the desktop finds the picture for a window that brings none of its own. */
  icon: string
  windowClass: string
}

/** Makes the desktop start this command, with the address as last argument, for a scheme. */
export const registerSchemeHandler = async ({
  scheme,
  productName,
  command,
  icon,
  windowClass,
}: SchemeRegistration): Promise<boolean> => {
  const dataFolder = process.env.XDG_DATA_HOME || join(homedir(), '.local', 'share')
  const folder = join(dataFolder, 'applications')
  const name = `${productName.toLowerCase().replace(/[^a-z0-9]+/g, '-')}-${scheme}`
  const fileName = `${name}.desktop`
  const launcher = join(folder, `${name}.sh`)
  const entry = [
    '[Desktop Entry]',
    'Type=Application',
    `Name=${productName}`,
    `Exec=/bin/sh ${quoted(launcher)} %u`,
    'NoDisplay=true',
    `Icon=${icon.replaceAll('\\', '\\\\')}`,
    `StartupWMClass=${windowClass}`,
    `MimeType=x-scheme-handler/${scheme};`,
    '',
  ]
  try {
    await mkdir(folder, { recursive: true })
    await writeWhenChanged(launcher, launcherOf(command))
    await writeWhenChanged(join(folder, fileName), entry.join('\n'))
    await promisify(execFile)('xdg-mime', ['default', fileName, `x-scheme-handler/${scheme}`])
    return true
  } catch {
    return false
  }
}
