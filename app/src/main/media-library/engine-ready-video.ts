import { rename } from 'node:fs/promises'

import {
  convertToEngineMp4,
  enginePreparation,
  partialPathOf,
  probeMedia,
  resolveFfmpeg,
  resolveFfprobe,
} from '@kavrix/desktop-media'

export type EngineReadyVideoOptions = {
  input: string
  /** The path that a converted file takes. */
  output: string
  signal?: AbortSignal
  onTranscodeProgress?: (fraction: number) => void
}

/** The input itself when the editor engine decodes it, else the output, newly written. */
export const engineReadyVideo = async (options: EngineReadyVideoOptions): Promise<string> => {
  const { input, output, signal, onTranscodeProgress } = options
  const binaries = { ffmpeg: resolveFfmpeg(), ffprobe: resolveFfprobe() }
  const preparation = enginePreparation(await probeMedia({ path: input, binaries, signal }))
  if (preparation.kind === 'ready') return input
  const partialPath = partialPathOf(output)
  await convertToEngineMp4({
    input,
    output: partialPath,
    conversion: preparation.conversion,
    binaries,
    signal,
    onProgress: ({ fraction }) => onTranscodeProgress?.(fraction),
  })
  await rename(partialPath, output)
  return output
}
