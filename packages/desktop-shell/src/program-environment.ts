import { spawnSync } from 'node:child_process'

/**
 * For programs that handle a person's texts and paths. Where the person's locale is not installed they
 * know only ASCII: the browser loses a chosen "Übung.mp4", and dialogs refuse their own labels.
 */
export const programEnvironment = (): NodeJS.ProcessEnv => {
  const { stdout } = spawnSync('locale', ['charmap'], { encoding: 'utf8' })
  return stdout?.trim() === 'UTF-8' ? process.env : { ...process.env, LC_ALL: 'C.UTF-8' }
}
