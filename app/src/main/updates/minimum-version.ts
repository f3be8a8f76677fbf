/*
 * Finds the oldest version that may run, from the published address or from the copy on disk. A
 * valid published answer overwrites the copy, and failures on either path end in a version instead
 * of a rejection.
 */
import { z } from 'zod'

import { readJsonFile, writeJsonFileAtomically } from '../media-library/index.ts'

/**
 * No version with three number parts lies below it, so it holds nobody back.
 */
const NO_MINIMUM_VERSION = '0.0.0'

/**
 * Exactly three numbers: 1.2 fails, and unknown keys are dropped before anything is stored.
 */
const minimumVersionSchema = z.object({ minimumVersion: z.string().regex(/^\d+\.\d+\.\d+$/) })

/** The oldest version that may still run: as published now, or as it was last seen. */
export type MinimumVersion = {
  published(): Promise<string>
  lastPublished(): Promise<string>
}

const fetchPublishedMinimumVersion = async (url: string): Promise<string> => {
  const response = await fetch(url, { cache: 'no-store' })
  if (!response.ok) throw new Error(`The minimum version answered ${response.status}`)
  return minimumVersionSchema.parse(await response.json()).minimumVersion
}

export const createMinimumVersion = (options: {
  url: string
  rememberedPath: string
}): MinimumVersion => {
  const lastPublished = async (): Promise<string> => {
    try {
      const remembered = await readJsonFile(options.rememberedPath, minimumVersionSchema)
      return remembered?.minimumVersion ?? NO_MINIMUM_VERSION
    } catch (error) {
      console.error('Could not read the remembered minimum version; none is assumed', error)
      return NO_MINIMUM_VERSION
    }
  }

  const published = async (): Promise<string> => {
    try {
      const minimumVersion = await fetchPublishedMinimumVersion(options.url)
      // Written only after the schema accepted the answer, so a malformed one leaves the last good
      // version in place.
      await writeJsonFileAtomically(options.rememberedPath, { minimumVersion })
      return minimumVersion
    } catch (error) {
      console.error('Could not read the published minimum version; the last one stands', error)
      return lastPublished()
    }
  }

  return { published, lastPublished }
}
