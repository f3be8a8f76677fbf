import { lottieImportIssueCode } from '@kavrix/engine/lottie-document'

import { loadCaptionSubtitles } from '../captions/index.ts'
import {
  type ConversionResult,
  convertStoredProject,
  type FrameSizes,
  measureFrameMedia,
  type MediaInfoLoader,
} from '../conversion/index.ts'
import { sourcePolicyRegistry } from '../format/index.ts'
import {
  dedupeImportIssues,
  errorMessageOf,
  type ImportIssue,
  type IssuePathMap,
  type RatedImportIssue,
  remapIssuePaths,
} from '../issues/index.ts'
import { inlineLottieSources } from '../lottie/index.ts'
import { readStoredDocument } from '../reader/index.ts'
import { isRecord } from '../saved-values.ts'
import { buildMediaCatalogue } from './media-catalogue.ts'
import { measureMediaDurations, type MediaDurationLoader } from './media-durations.ts'
import type { MediaRequest } from './stored-media-source.ts'

export type ImportLoaders<Medium> = {
  /** The parsed content of a file of caption words or a Lottie file. */
  json: (url: string) => Promise<unknown>
  mediaInfo: MediaInfoLoader
  /** Without it the saved durations stand. */
  mediaDuration?: MediaDurationLoader
  media: (request: MediaRequest) => Medium
}

/** `project` is absent when the import failed; `issues` then says why. */
export type SyncImportResult = Omit<ConversionResult, 'issues'> & { issues: RatedImportIssue[] }

export type ImportResult<Medium> = SyncImportResult & {
  assets?: Medium[]
  /** The stored document as it was converted: with its caption words and Lottie files. */
  hydratedInput?: unknown
}

/** Opens a project of the older editor. It never rejects, and never changes `stored`. */
export async function importStoredProject<Medium>(
  stored: unknown,
  loaders: ImportLoaders<Medium>,
): Promise<ImportResult<Medium>> {
  try {
    const reading = read(stored)
    const { document, readerIssues, issuesWith } = reading
    if (!isRecord(document) || readerIssues.some(({ code }) => code === 'wrong-document-kind')) {
      return convertAsRead(reading)
    }
    const words = await loadCaptionSubtitles(document, loaders.json)
    const lotties = await inlineLottieSources(words.input, loaders.json)
    const hydratedInput = lotties.input
    const sizes = await measureFrameMedia(hydratedInput, loaders.mediaInfo)
    const durations = await measureMediaDurations(hydratedInput, loaders.mediaDuration)
    const conversion = convertStoredProject(
      hydratedInput,
      [...readerIssues],
      sizes.dimensions,
      durations.seconds,
    )
    const catalogue = buildMediaCatalogue(hydratedInput, loaders, conversion)
    const issues = issuesWith([
      ...words.issues,
      ...lotties.issues.map((issue) => ({ ...issue, code: lottieImportIssueCode(issue.code) })),
      ...sizes.issues,
      ...durations.issues,
      ...catalogue.issues.slice(readerIssues.length),
    ])
    return { ...catalogue, hydratedInput, issues }
  } catch (error) {
    return failureOf(error)
  }
}

/** The import of a small document built in memory: it fetches nothing and creates no media. */
export function importStoredProjectSync(
  stored: unknown,
  frameSizes?: FrameSizes,
): SyncImportResult {
  try {
    return convertAsRead(read(stored), frameSizes)
  } catch (error) {
    return failureOf(error)
  }
}

type ReadDocument = {
  document: unknown
  readerIssues: ImportIssue[]
  /** The later stages count in the reader's renumbered copy; this leads their paths back. */
  issuesWith: (later: readonly ImportIssue[]) => RatedImportIssue[]
}

function read(stored: unknown): ReadDocument {
  const readerIssues: ImportIssue[] = []
  const pathMap: IssuePathMap = new Map()
  const document = readStoredDocument(stored, readerIssues, sourcePolicyRegistry, pathMap)
  const issuesWith = (later: readonly ImportIssue[]) =>
    dedupeImportIssues([...readerIssues, ...remapIssuePaths(later, pathMap)])
  return { document, readerIssues, issuesWith }
}

function convertAsRead(
  { document, readerIssues, issuesWith }: ReadDocument,
  frameSizes?: FrameSizes,
): SyncImportResult {
  const conversion = convertStoredProject(document, [...readerIssues], frameSizes)
  return { ...conversion, issues: issuesWith(conversion.issues.slice(readerIssues.length)) }
}

function failureOf(error: unknown): SyncImportResult {
  const failure: ImportIssue = {
    code: 'importer-failure',
    path: '',
    message: errorMessageOf(error),
  }
  return { mediaIds: [], issues: dedupeImportIssues([failure]) }
}
