export { ArrivalScreen } from './arrival-screen.tsx'
export { EditorScreen } from './editor-screen.tsx'
export { DocumentLoadError, FailurePage, ProjectViewMessage } from './failure-pages.tsx'
