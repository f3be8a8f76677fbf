/*
 * Gathers what can be read about the browser, the machine and the engine into one record.
 * readersOf makes a reader for each field, and collectDeviceProfile runs them side by side, each
 * through orAbsent, so a reader that fails costs its own field and not the profile. The user agent
 * and its client hints are read once and shared by the fields derived from them. The helpers copy
 * values out of platform objects into plain ones.
 */
import { describeDevice, getDeviceBudgets } from '../../device/index.ts'
import { getTraceMode } from '../../trace/index.ts'
import { browserOf, deviceOf, systemOf } from './user-agent.ts'
import type { ClientHints } from './user-agent.ts'

export type TracedEngine = {
  audio: () => unknown
  webgl: () => WebGL2RenderingContext | null
}

export type TracedApp = {
  release?: string
  environment: string
  /** What finds this page's reports at the error-reporting service. */
  errorReporting: () => unknown
}

/**
 * Optional because not every browser has these properties; the readers must cope without them.
 */
type ExtendedNavigator = Navigator & {
  deviceMemory?: number
  connection?: Record<'effectiveType' | 'downlink' | 'rtt' | 'saveData' | 'type', unknown>
  userAgentData?: ClientHints & { getHighEntropyValues(names: string[]): Promise<ClientHints> }
}

/**
 * Browsers give these hints only on request, through getHighEntropyValues, unlike the brands,
 * mobile and platform that readHints takes directly.
 */
const DETAILED_HINTS = [
  'architecture',
  'bitness',
  'model',
  'platformVersion',
  'fullVersionList',
  'formFactors',
  'wow64',
]

/**
 * Each entry costs two queries, and its codec and size are copied into the result beside the
 * answers.
 */
const HARDWARE_DECODE_PROBES = [
  { codec: 'avc1.640028', width: 1920, height: 1080 },
  { codec: 'avc1.640033', width: 3840, height: 2160 },
  { codec: 'hvc1.1.6.L120.90', width: 1920, height: 1080 },
  { codec: 'vp09.00.40.08', width: 1920, height: 1080 },
  { codec: 'av01.0.08M.08', width: 1920, height: 1080 },
]

/**
 * The read is both called and awaited inside the try, so a thrown error and a rejected promise end
 * alike. Returning the promise without `await` would let its rejection through to the caller.
 */
const orAbsent = async <Value>(read: () => Value | Promise<Value>): Promise<Value | undefined> => {
  try {
    return await read()
  } catch {
    return undefined
  }
}

/** The platform's objects cannot be sent to a worker, their values can. */
const fieldsOf = <Source>(source: Source, names: readonly (keyof Source)[]) =>
  Object.fromEntries(names.map((name) => [name, source[name]]))

/**
 * If the detailed request fails, the three basic values remain, since spreading undefined adds
 * nothing.
 */
const readHints = async ({ userAgentData }: ExtendedNavigator) => {
  if (!userAgentData) return undefined
  const { brands, mobile, platform } = userAgentData
  const details = await orAbsent(() => userAgentData.getHighEntropyValues(DETAILED_HINTS))
  return { brands, mobile, platform, ...details }
}

/**
 * A display with a wide gamut also matches the narrower ones, so the gamuts are tried from the
 * widest down: a p3 screen matches p3 and srgb and gives 'p3'. If none matches, the gamut is
 * undefined.
 */
const readDisplay = () => {
  const has = (feature: string) => matchMedia(`(${feature})`).matches
  return {
    colorGamut: ['rec2020', 'p3', 'srgb'].find((gamut) => has(`color-gamut: ${gamut}`)),
    dynamicRangeHigh: has('dynamic-range: high'),
    prefersReducedMotion: has('prefers-reduced-motion: reduce'),
    prefersDark: has('prefers-color-scheme: dark'),
  }
}

/**
 * Reads the context it is given and creates none. Where the debug extension is missing, the
 * general vendor and renderer names take the place of the unmasked ones. The viewport limits come
 * as a typed array and are spread into a plain one.
 */
const readGpu = (gl: WebGL2RenderingContext | null) => {
  if (!gl) return undefined
  const read = (name: number): unknown => gl.getParameter(name)
  const unmasked = gl.getExtension('WEBGL_debug_renderer_info')
  return {
    vendor: read(unmasked?.UNMASKED_VENDOR_WEBGL ?? gl.VENDOR),
    renderer: read(unmasked?.UNMASKED_RENDERER_WEBGL ?? gl.RENDERER),
    version: read(gl.VERSION),
    shadingLanguageVersion: read(gl.SHADING_LANGUAGE_VERSION),
    limits: {
      maxTextureSize: read(gl.MAX_TEXTURE_SIZE),
      maxRenderbufferSize: read(gl.MAX_RENDERBUFFER_SIZE),
      maxViewportDims: [...(read(gl.MAX_VIEWPORT_DIMS) as Int32Array)],
      maxSamples: read(gl.MAX_SAMPLES),
      maxTextureImageUnits: read(gl.MAX_TEXTURE_IMAGE_UNITS),
      maxCombinedTextureImageUnits: read(gl.MAX_COMBINED_TEXTURE_IMAGE_UNITS),
      max3dTextureSize: read(gl.MAX_3D_TEXTURE_SIZE),
      maxArrayTextureLayers: read(gl.MAX_ARRAY_TEXTURE_LAYERS),
    },
  }
}

/**
 * Each question fails on its own: if the query throws, that answer is undefined and the rest of
 * the probe is kept.
 */
const probeDecoder = async (probe: (typeof HARDWARE_DECODE_PROBES)[number]) => {
  const config = { codec: probe.codec, codedWidth: probe.width, codedHeight: probe.height }
  // Asked with and without a preference for hardware, since a browser may accept a codec in
  // general and refuse it when hardware is preferred.
  const ask = (hardwareAcceleration: HardwareAcceleration) =>
    orAbsent(
      async () =>
        (await VideoDecoder.isConfigSupported({ ...config, hardwareAcceleration })).supported,
    )
  return { ...probe, supported: await ask('no-preference'), hardware: await ask('prefer-hardware') }
}

const readEngine = () => {
  const { gpu, cpu, disk } = getDeviceBudgets()
  return { device: describeDevice(), budgets: { gpu, cpu, disk }, traceMode: getTraceMode() }
}

const readersOf = (engine: TracedEngine, app: TracedApp): Record<string, () => unknown> => {
  const machine: ExtendedNavigator = navigator
  const { userAgent, maxTouchPoints, connection } = machine
  // The request for hints starts here, once, and the browser, os, device and hints readers wait
  // for the same promise.
  const agent = readHints(machine).then((hints) => ({ userAgent, maxTouchPoints, hints }))
  return {
    browser: () => agent.then(browserOf),
    os: () => agent.then(systemOf),
    device: () => agent.then(deviceOf),
    userAgent: () => userAgent,
    uaClientHints: async () => (await agent).hints,
    screen: () => ({
      ...fieldsOf(screen, ['width', 'height', 'availWidth', 'availHeight', 'colorDepth']),
      orientation: screen.orientation?.type,
    }),
    viewport: () => ({ width: innerWidth, height: innerHeight }),
    devicePixelRatio: () => devicePixelRatio,
    display: readDisplay,
    locale: () => ({
      language: machine.language,
      languages: [...machine.languages],
      timezone: Intl.DateTimeFormat().resolvedOptions().timeZone,
      timezoneOffsetMinutes: new Date().getTimezoneOffset(),
    }),
    hardware: () => ({
      concurrency: machine.hardwareConcurrency,
      deviceMemoryGiB: machine.deviceMemory,
      maxTouchPoints,
    }),
    // Without a connection object the result is undefined, and the field is left out of the
    // profile.
    connection: () =>
      connection && fieldsOf(connection, ['effectiveType', 'downlink', 'rtt', 'saveData', 'type']),
    gpu: () => readGpu(engine.webgl()),
    // The field stays even where there is no VideoDecoder: `available` is then false, and the
    // failed probes have undefined answers.
    webCodecs: async () => ({
      available: typeof VideoDecoder === 'function',
      decodes: await Promise.all(HARDWARE_DECODE_PROBES.map(probeDecoder)),
    }),
    audio: engine.audio,
    engine: readEngine,
    app: () => ({
      environment: app.environment,
      origin: location.origin,
      route: location.pathname + location.search,
      release: app.release,
    }),
    errorReporting: app.errorReporting,
  }
}

/** A field that cannot be read is left out. */
export const collectDeviceProfile = async (
  engine: TracedEngine,
  app: TracedApp,
): Promise<Record<string, unknown>> => {
  // The map starts the readers before any result is awaited, so the profile takes about as long as
  // its slowest reader. orAbsent turns failures into undefined, so one reader cannot make
  // Promise.all reject.
  const fields = Object.entries(readersOf(engine, app)).map(
    async ([name, read]) => [name, await orAbsent(read)] as const,
  )
  // Only undefined is filtered out; null, false and 0 are values and stay.
  return Object.fromEntries((await Promise.all(fields)).filter(([, value]) => value !== undefined))
}
