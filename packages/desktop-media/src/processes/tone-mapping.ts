import { runProcess } from './run-process.ts'

/** What an HDR video says of its colours, in the names that ffmpeg has for them. */
export type HdrColours = { primaries: string; matrix: string }

/** In cd/m²: a white page in an HDR video, and the brightest light that most of them hold. */
const WHITE = 203
const BRIGHTEST = 1000

/** Up to here, as a share of white, light stays as it is; what is brighter shares the rest. */
const UNCHANGED_LIGHT = 0.45

const filterOf = ({ primaries, matrix }: HdrColours): string =>
  [
    `setparams=color_primaries=${primaries}:colorspace=${matrix}`,
    `zscale=transfer=linear:npl=${WHITE}`,
    'format=gbrpf32le',
    'zscale=primaries=bt709',
    `tonemap=mobius:param=${UNCHANGED_LIGHT}:desat=0:peak=${BRIGHTEST / WHITE}`,
    'zscale=transfer=bt709:matrix=bt709:range=tv',
    'format=yuv420p',
  ].join(',')

/**
 * Turns HDR into the colours of other videos; without it they come out pale. Nothing for other
 * videos, and where ffmpeg was built without the filters for it.
 */
export const toneMappingOf = async (
  colours: HdrColours | undefined,
  ffmpeg: string,
  signal?: AbortSignal,
): Promise<readonly string[]> => {
  if (!colours) return []
  const { stdout } = await runProcess({
    command: ffmpeg,
    args: ['-hide_banner', '-filters'],
    signal,
  })
  const canMap = ['zscale', 'tonemap'].every((filter) => stdout.includes(` ${filter} `))
  return canMap ? [filterOf(colours)] : []
}
