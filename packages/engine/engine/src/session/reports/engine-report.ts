/*
 * Builds the report for the error-reporting service from one event and the setting of its session.
 * engineReportOf asks for the device description on each call, resolves the event's asset against
 * its reference, and spreads the result over the fingerprint, which groups reports, the tags and
 * the more detailed contexts.
 */
import type { MediaReference } from '@kavrix/editor-document'

import { describeDevice } from '../../device/index.ts'
import type { DeviceDescription } from '../../device/index.ts'

export type EngineEvent = {
  kind: 'breach' | 'hold' | 'error' | 'import' | 'media'
  code: string
  cause: string
  sourceKind: string
  assetId?: string
  itemId?: string
  message: string
  data?: Record<string, unknown>
}

export type EngineReport = {
  level: 'error'
  message: string
  /** One problem makes one issue at the reporting service. */
  fingerprint: string[]
  tags: Record<string, string>
  user?: { id: string; email: string }
  contexts: Record<string, Record<string, unknown>>
}

export type ReportSetting = {
  projectId?: string
  user?: EngineReport['user']
  reference?: MediaReference
  caseTags: Readonly<Record<string, string>>
  session: Record<string, unknown>
}

/**
 * Reduces the decoders to one tag value: entries that agree give their shared name, differing ones
 * 'mixed', an empty list 'none'.
 */
const decoderKindOf = ({ videoDecode }: DeviceDescription): string => {
  const kinds = [...new Set(videoDecode.map(({ decoder }) => decoder))]
  return kinds.length > 1 ? 'mixed' : (kinds[0] ?? 'none')
}

/**
 * An asset without a reference keeps its id alone. A local source has no url or version in the
 * report, and a url source no content hash.
 */
const assetOf = (id: string | undefined, reference: MediaReference | undefined) => {
  if (id === undefined) return null
  if (!reference) return { id }
  const { kind, source } = reference
  return {
    id,
    kind,
    ...(source.type !== 'local' && source.url && { url: source.url }),
    ...(source.type !== 'url' && { contentHash: source.contentHash }),
    ...(source.type !== 'local' && source.version !== undefined && { version: source.version }),
  }
}

/**
 * The message stays out of the fingerprint, so reports that differ only in their text form one
 * issue. Case tags are spread last, so one named like an engine tag replaces it.
 */
export const engineReportOf = (event: EngineEvent, setting: ReportSetting): EngineReport => {
  // Null rather than undefined, because JSON keeps a null field and drops an undefined one.
  const { kind, code, cause, sourceKind, message, assetId, itemId = null, data = null } = event
  const { projectId = null, user, reference, caseTags, session } = setting
  const device = describeDevice()
  const asset = assetOf(assetId, reference)
  return {
    level: 'error',
    message: `[native engine] ${code} (${cause}, ${sourceKind}): ${message}`,
    fingerprint: ['native-engine', code, cause, sourceKind],
    tags: {
      'engine.kind': kind,
      'engine.code': code,
      'engine.cause': cause,
      'engine.source_kind': sourceKind,
      'engine.device_class': device.class,
      'engine.decode': decoderKindOf(device),
      ...(device.gpuRenderer !== undefined && { 'engine.gpu': device.gpuRenderer }),
      ...caseTags,
    },
    ...(user && { user: { id: user.id, email: user.email } }),
    contexts: {
      engine: { code, cause, sourceKind, projectId, itemId, asset, data },
      engineDevice: device,
      engineSession: session,
    },
  }
}
