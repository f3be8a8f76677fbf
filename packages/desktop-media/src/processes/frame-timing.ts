import { runProcess } from './run-process.ts'

/** Under its present name, the newest programs know it alone, and those before 2022 not yet. */
const OPTION = '-fps_mode'
const OLDER_OPTION = '-vsync'

/**
 * For a live recording, which has no average rate: without it ffmpeg repeats each frame up to a
 * thousand frames a second.
 */
export const frameTimingOf = async (
  hasNoAverageRate: boolean | undefined,
  ffmpeg: string,
  signal?: AbortSignal,
): Promise<readonly string[]> => {
  if (!hasNoAverageRate) return []
  const args = [OPTION, 'vfr', '-version']
  const { exitCode } = await runProcess({ command: ffmpeg, args, signal })
  return [exitCode === 0 ? OPTION : OLDER_OPTION, 'vfr']
}
