/** The project that a chat stands beside. */
export type ChatProject = {
  projectId: string
  kind: 'clip' | 'video'
  title: string
  revision: number
}

const PROJECT_HEADER = /^About «([^\n]*)» \(project ([^\s,()]+), version (\d+)\):\n/

/** Tells the assistant which project and version the words are about. */
export function withProjectHeader(
  { title, projectId, revision }: Omit<ChatProject, 'kind'>,
  text: string,
): string {
  return `About «${title.replaceAll('\n', ' ')}» (project ${projectId}, version ${revision}):\n${text}`
}

export function projectHeaderOf(text: string): { title: string; text: string } | null {
  const header = PROJECT_HEADER.exec(text)
  return header && { title: header[1]!, text: text.slice(header[0].length) }
}
