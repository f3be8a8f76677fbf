import { writeFile } from 'node:fs/promises'
import { delimiter, join } from 'node:path'

import { temporaryFolder } from '@kavrix/desktop-media/testing'
import { onTestFinished, vi } from 'vitest'

const SAVE_AS_SUGGESTED = `#!/bin/sh
for argument; do case $argument in --filename=*) name=\${argument#*=} ;; esac; done
echo "$(dirname "$0")/$(basename "$name")"
`

/** An application opened afterwards saves into the returned folder, under the name it suggests. */
export async function acceptSaveDialogs(): Promise<string> {
  const folder = await temporaryFolder()
  await writeFile(join(folder, 'zenity'), SAVE_AS_SUGGESTED, { mode: 0o755 })
  vi.stubEnv('PATH', folder + delimiter + process.env.PATH)
  onTestFinished(() => void vi.unstubAllEnvs())
  return folder
}
