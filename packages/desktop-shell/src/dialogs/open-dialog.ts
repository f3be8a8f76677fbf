import { type DebuggingSession, pathsOfFiles } from '../chromium/index.ts'
import type { FileFilter } from '../platform.ts'

export type OpenOptions = { filters: readonly FileFilter[]; allowsSeveral: boolean }

const chooserScript = ({ filters, allowsSeveral }: OpenOptions): string => {
  const extensions = filters.flatMap((filter) => filter.extensions).filter((name) => name !== '*')
  const properties = {
    type: 'file',
    hidden: true,
    multiple: allowsSeveral,
    accept: extensions.map((extension) => `.${extension}`).join(','),
  }
  return `new Promise((resolve) => {
    const input = Object.assign(document.createElement('input'), ${JSON.stringify(properties)})
    const finish = () => {
      input.remove()
      resolve([...input.files])
    }
    input.addEventListener('change', finish)
    input.addEventListener('cancel', finish)
    document.documentElement.append(input)
    input.click()
  })`
}

/** Opens the same chooser as the page's own file inputs. */
export const showOpenDialog = (
  session: DebuggingSession,
  options: OpenOptions,
): Promise<string[]> => pathsOfFiles(session, chooserScript(options), { userGesture: true })
