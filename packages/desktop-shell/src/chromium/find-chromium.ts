import { access, constants } from 'node:fs/promises'
import { delimiter, join } from 'node:path'

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']

export const findChromium = async (): Promise<string> => {
  const folders = (process.env.PATH ?? '').split(delimiter).filter(Boolean)
  for (const path of NAMES.flatMap((name) => folders.map((folder) => join(folder, name)))) {
    const isExecutable = await access(path, constants.X_OK).then(
      () => true,
      () => false,
    )
    if (isExecutable) return path
  }
  throw new Error(`No browser was found; one of these programs is needed: ${NAMES.join(', ')}`)
}
