/** The project that a chat stands beside. */
export type ChatProject = {
  projectId: string
  kind: 'clip' | 'video'
  title: string
  revision: number
}

const PROJECT_HEADER = /^About «([^\n]*)» \(project ([^\s,()]+), version \d+\):\n/
const EVERY_PROJECT_HEADER = new RegExp(PROJECT_HEADER, 'gm')

/** Tells the assistant which project and version the words are about. */
export function withProjectHeader(
  { title, projectId, revision }: Omit<ChatProject, 'kind'>,
  text: string,
): string {
  return `About «${title.replaceAll('\n', ' ')}» (project ${projectId}, version ${revision}):\n${text}`
}

export function projectHeaderOf(
  text: string,
): { title: string; projectId: string; text: string } | null {
  const header = PROJECT_HEADER.exec(text)
  return header && { title: header[1]!, projectId: header[2]!, text: text.slice(header[0].length) }
}

/** What the person wrote, for a composer. */
export const withoutProjectHeaders = (text: string): string =>
  text.replace(EVERY_PROJECT_HEADER, '')
