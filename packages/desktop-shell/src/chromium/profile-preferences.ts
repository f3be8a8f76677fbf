import { mkdir, readFile, rename, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

type Preferences = { [name: string]: unknown }

/** A saved file shows no bubble, and the next one does not wait behind a question. */
const QUIET_DOWNLOADS: Preferences = {
  download_bubble: { partial_view_enabled: false },
  profile: { default_content_setting_values: { automatic_downloads: 1 } },
}

const isGroup = (value: unknown): value is Preferences =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

const merged = (stored: unknown, wanted: unknown): unknown => {
  if (!isGroup(stored) || !isGroup(wanted)) return wanted
  const changes = Object.entries(wanted).map(([name, value]) => [name, merged(stored[name], value)])
  return { ...stored, ...Object.fromEntries(changes) }
}

/** Sets what no switch of the browser can. It must not be running; a failure only costs the setting. */
export const writeProfilePreferences = async (profileFolder: string): Promise<void> => {
  const folder = join(profileFolder, 'Default')
  const path = join(folder, 'Preferences')
  try {
    const stored: unknown = JSON.parse(await readFile(path, 'utf8').catch(() => '{}'))
    const text = JSON.stringify(merged(stored, QUIET_DOWNLOADS))
    if (text === JSON.stringify(stored)) return
    await mkdir(folder, { recursive: true })
    await writeFile(`${path}.new`, text)
    await rename(`${path}.new`, path)
  } catch (error) {
    console.error("Could not set the window's preferences", error)
  }
}
