/*
 * Makes sure that yt-dlp is installed, then tries an update when the last check is at least 24
 * hours old. A failed install rejects, while a failed update is only logged and the installed path
 * is returned. A path once found is kept as long as the object lives, so a later check needs a new
 * object.
 */
import { rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

import { ensureYtDlp, updateYtDlp } from '@kavrix/desktop-media'
import type { InstalledYtDlp, YtDlpInstallOptions } from '@kavrix/desktop-media'
import { z } from 'zod'

import { readJsonFile } from '../media-library/index.ts'

export type YtDlpBinary = {
  /** Installs yt-dlp when it is missing, and looks for a newer one once a day. */
  path(): Promise<string>
}

const UPDATE_CHECK_FILE_NAME = 'yt-dlp-update-check.json'
const UPDATE_CHECK_INTERVAL_MS = 24 * 60 * 60 * 1000

const updateCheckSchema = z.object({ checkedAt: z.iso.datetime() })

export const createYtDlpBinary = (options: YtDlpInstallOptions): YtDlpBinary => {
  const updateCheckPath = join(options.dir, UPDATE_CHECK_FILE_NAME)

  // Without a recorded check, the time of the install counts as the last one.
  const lastCheckOf = async ({ installedAt }: InstalledYtDlp): Promise<number> => {
    try {
      const lastCheck = await readJsonFile(updateCheckPath, updateCheckSchema)
      return Date.parse(lastCheck?.checkedAt ?? installedAt)
    } catch (error) {
      // Left where it is, a damaged file would end the updates for good.
      await rm(updateCheckPath, { force: true })
      throw error
    }
  }

  const updatedPath = async (installed: InstalledYtDlp): Promise<string | undefined> => {
    const lastCheck = await lastCheckOf(installed)
    const time = options.now()
    if (time.getTime() - lastCheck < UPDATE_CHECK_INTERVAL_MS) return undefined
    const { path } = await updateYtDlp(options)
    // Written only after the update went through, so a failed one is tried again in the next run.
    await writeFile(updateCheckPath, JSON.stringify({ checkedAt: time.toISOString() }))
    return path
  }

  const prepare = async (): Promise<string> => {
    const installed = await ensureYtDlp(options)
    try {
      return (await updatedPath(installed)) ?? installed.path
    } catch (error) {
      console.warn('yt-dlp could not be updated; the installed version stays', error)
      return installed.path
    }
  }

  let preparation: Promise<string> | undefined
  return {
    path() {
      // Calls made meanwhile share this promise. A rejection clears it, so the next call starts
      // afresh.
      preparation ??= prepare().catch((error: unknown) => {
        preparation = undefined
        throw error
      })
      return preparation
    },
  }
}
