import { readFile } from 'node:fs/promises'
import { homedir } from 'node:os'
import { dirname } from 'node:path'

import { type ChildProcesses, findProgram } from '@kavrix/processes'

import type { DebuggingSession } from '../chromium/index.ts'
import { acceptedFilesOf } from './accepted-files.ts'
import { askForPaths, CHOOSER_PROGRAM } from './file-chooser.ts'

const TYPE_TABLE = '/usr/share/mime/globs2'

type Request = { mode: 'selectSingle' | 'selectMultiple'; backendNodeId?: number }
type Description = { node: { attributes?: string[] } }

/**
 * Shows a chooser of the desktop for the page's file inputs: in the browser's own, Enter and a double
 * click on a file mean Cancel.
 */
export const answerPageChoosers = async (
  session: DebuggingSession,
  children: ChildProcesses,
  title: string,
): Promise<void> => {
  if (!findProgram(CHOOSER_PROGRAM)) return
  let folder = homedir()

  const filtersOf = async (backendNodeId: number): Promise<string[]> => {
    const { node } = await session.send<Description>('DOM.describeNode', { backendNodeId })
    const attributes = node.attributes ?? []
    const accept = attributes[attributes.indexOf('accept') + 1] ?? ''
    return acceptedFilesOf(accept, await readFile(TYPE_TABLE, 'utf8').catch(() => ''))
  }

  const cancel = async (backendNodeId: number): Promise<void> => {
    const { object } = await session.send<{ object: { objectId: string } }>('DOM.resolveNode', {
      backendNodeId,
    })
    await session.send('Runtime.callFunctionOn', {
      objectId: object.objectId,
      functionDeclaration: `function () { this.dispatchEvent(new Event('cancel', { bubbles: true })) }`,
    })
  }

  const answer = async ({ mode, backendNodeId }: Request): Promise<void> => {
    if (backendNodeId === undefined) return
    const filters = await filtersOf(backendNodeId)
    const answered = await askForPaths(children, title, [
      `--filename=${folder}/`,
      ...(mode === 'selectMultiple' ? ['--multiple', '--separator=\n'] : []),
      ...filters.map((filter) => `--file-filter=${filter}`),
    ]).catch((error: unknown) => {
      console.error('Could not show a file chooser', error)
      return ''
    })
    if (!answered) return cancel(backendNodeId)
    const files = answered.split('\n')
    folder = dirname(files[0]!)
    await session.send('DOM.setFileInputFiles', { files, backendNodeId })
  }

  session.on<Request>('Page.fileChooserOpened', (request) => {
    answer(request).catch((error: unknown) => console.error('Could not choose files', error))
  })
  await session.send('Page.setInterceptFileChooserDialog', { enabled: true })
}
