/*
 * Describes the registry's JSON file and moves entries between it and memory, checking them
 * against the schema on the way in.
 */
import { DESKTOP_MEDIA_KINDS } from '@kavrix/desktop-bridge'
import { z } from 'zod'

import { readJsonFile, writeJsonFileAtomically } from './json-file.ts'

const entrySchema = z.object({
  hash: z.string(),
  path: z.string(),
  name: z.string(),
  sizeBytes: z.int().min(0),
  mimeType: z.string(),
  kind: z.enum(DESKTOP_MEDIA_KINDS),
  registeredAt: z.iso.datetime(),
})

const registryFileSchema = z.object({ entries: z.array(entrySchema) })

export type MediaRegistryEntry = z.output<typeof entrySchema>

/**
 * No file content means no entries, but a failed read is passed on, so a damaged file is not
 * mistaken for an empty registry.
 */
export const readRegistryEntries = async (path: string): Promise<MediaRegistryEntry[]> =>
  (await readJsonFile(path, registryFileSchema))?.entries ?? []

export const writeRegistryEntries = (
  path: string,
  entries: readonly MediaRegistryEntry[],
): Promise<void> => writeJsonFileAtomically(path, { entries })
