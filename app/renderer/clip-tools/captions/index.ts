/** The "Captions" tool: showing and hiding a clip's captions, and their style. */

export { CaptionsToolScreen } from './captions-tool.tsx'
