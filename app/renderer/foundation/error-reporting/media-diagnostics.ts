/*
 * Describes failed audio or video playback for an error report. The search goes through the
 * console arguments for a media event, then for a bare media error beside a known label, and at
 * last to the thrown value; the first find wins, and undefined means that there was none. An event
 * leads through its target to the element, whose state is read at that moment. Metadata attached
 * to the event supplies the correlation id, identity and lifecycle.
 */
import { isRecord } from './is-record.ts'

export type MediaSourceType = 'empty' | 'data' | 'blob' | 'remote' | 'relative' | 'unknown'

export type MediaElementDiagnostics = {
  correlationId: string
  identity: unknown
  media: {
    kind: 'audio' | 'video' | 'unknown'
    /**
     * Absent, like `paused` and `seeking`, when only a bare media error was found and there is no
     * element to ask.
     */
    connected?: boolean
    sourceType: MediaSourceType
    sourceIdentity: string
    readyState: number | null
    networkState: number | null
    currentTime: number | null
    /**
     * Null while the length is unknown and for endless streams, where the element gives NaN or
     * Infinity.
     */
    duration: number | null
    paused?: boolean
    seeking?: boolean
    error: { code: number; message: string } | null
  }
  lifecycle: readonly unknown[]
}

type AttachedMetadata = Pick<MediaElementDiagnostics, 'correlationId' | 'identity' | 'lifecycle'>

const MAX_ERROR_MESSAGE_CHARS = 300
const MAX_DATA_URL_CHARS = 100
const MAX_URL_CHARS = 300

/**
 * An event that is described twice keeps its id, and the weak keys do not hold events in memory.
 */
const eventIds = new WeakMap<Event, string>()
let eventCount = 0

/** What failed media playback says of itself, from the arguments of a console line or the error. */
export function mediaDiagnosticsOf(
  consoleArguments: readonly unknown[],
  thrown: unknown,
): MediaElementDiagnostics | undefined {
  for (const argument of consoleArguments) {
    const described = describeMediaElementError(eventIn(argument))
    if (described) return described
  }
  // Many objects have a code and a message, so a bare media error counts only when this label
  // stands in the same console line.
  const isErrorCallback = consoleArguments.some(
    (argument) => typeof argument === 'string' && argument.trim() === 'Error callback:',
  )
  const mediaError = isErrorCallback && consoleArguments.find(isMediaError)
  if (mediaError) return nativeMediaErrorDiagnostics(mediaError)
  return describeMediaElementError(eventIn(thrown))
}

function describeMediaElementError(event: Event | undefined): MediaElementDiagnostics | undefined {
  const element = event?.target
  if (!event || !(element instanceof HTMLMediaElement)) return undefined
  // `currentSrc` is empty until the element has chosen a source, so the attribute stands in for
  // it.
  const { sourceType, identity } = urlForReport(element.currentSrc || element.getAttribute('src'))
  const metadata = attachedMetadata(event) ?? {
    correlationId: eventIdOf(event),
    identity: { available: false, reason: 'media-element-identity-unavailable' },
    lifecycle: [],
  }
  return {
    correlationId: metadata.correlationId,
    identity: metadata.identity,
    media: {
      kind: element instanceof HTMLAudioElement ? 'audio' : 'video',
      connected: element.isConnected,
      sourceType,
      sourceIdentity: identity,
      readyState: element.readyState,
      networkState: element.networkState,
      currentTime: finiteOrNull(element.currentTime),
      duration: finiteOrNull(element.duration),
      paused: element.paused,
      seeking: element.seeking,
      error: element.error && reportedMediaError(element.error),
    },
    lifecycle: metadata.lifecycle,
  }
}

function nativeMediaErrorDiagnostics(error: {
  code: number
  message: unknown
}): MediaElementDiagnostics {
  return {
    correlationId: freshCorrelationId(),
    identity: { available: false, reason: 'native-media-error-without-element' },
    media: {
      kind: 'unknown',
      sourceType: 'unknown',
      sourceIdentity: '',
      readyState: null,
      networkState: null,
      currentTime: null,
      duration: null,
      error: reportedMediaError(error),
    },
    lifecycle: [],
  }
}

/** The kind of a media address and enough of it to recognise; signed queries stay here. */
export function urlForReport(url: unknown): { sourceType: MediaSourceType; identity: string } {
  // An element without a source is told apart from one whose address cannot be read, which gives
  // 'unknown' below.
  if (url === undefined || url === null || url === '') return { sourceType: 'empty', identity: '' }
  let text: string
  try {
    text = String(url)
  } catch {
    return { sourceType: 'unknown', identity: '[unavailable]' }
  }
  // A data address holds the media itself, so only its first 100 characters are kept, which begin
  // with the media type.
  if (text.startsWith('data:')) {
    return { sourceType: 'data', identity: text.slice(0, MAX_DATA_URL_CHARS) }
  }
  const identity = text.replace(/[?#].*$/s, '').slice(0, MAX_URL_CHARS)
  if (text.startsWith('blob:')) return { sourceType: 'blob', identity }
  return { sourceType: /^https?:\/\//.test(text) ? 'remote' : 'relative', identity }
}

function eventIn(value: unknown): Event | undefined {
  if (value instanceof Event) return value
  // A value that is no event is searched one level deep, in its `reason`.
  const reason = isRecord(value) ? value.reason : undefined
  return reason instanceof Event ? reason : undefined
}

function isMediaError(value: unknown): value is { code: number; message: string } {
  if (!isRecord(value) || typeof value.message !== 'string') return false
  // The codes that MediaError defines: aborted, network, decode and source not supported. The
  // comparison is strict, so the text '4' does not count.
  return [1, 2, 3, 4].includes(value.code as number)
}

/**
 * Metadata counts only as a whole. If one field is missing or of the wrong type, all of it is
 * ignored, and the caller uses the event's own id and an empty lifecycle.
 */
function attachedMetadata(event: Event): AttachedMetadata | undefined {
  const metadata = 'mediaDiagnosticsMetadata' in event ? event.mediaDiagnosticsMetadata : undefined
  const isComplete =
    isRecord(metadata) &&
    typeof metadata.correlationId === 'string' &&
    isRecord(metadata.identity) &&
    Array.isArray(metadata.lifecycle)
  return isComplete ? (metadata as AttachedMetadata) : undefined
}

function eventIdOf(event: Event): string {
  const id = eventIds.get(event) ?? freshCorrelationId()
  eventIds.set(event, id)
  return id
}

function freshCorrelationId(): string {
  // Browsers offer `randomUUID` only in secure contexts; elsewhere a counter gives ids that are
  // unique within one page load.
  if (typeof crypto.randomUUID === 'function') return crypto.randomUUID()
  eventCount += 1
  return `media-event-${eventCount}`
}

function reportedMediaError({ code, message }: { code: number; message: unknown }) {
  // `String` throws for an object that cannot be converted to text; the code is still reported
  // then.
  try {
    return { code, message: String(message).slice(0, MAX_ERROR_MESSAGE_CHARS) }
  } catch {
    return { code, message: '[unavailable]' }
  }
}

function finiteOrNull(value: number): number | null {
  return Number.isFinite(value) ? value : null
}
