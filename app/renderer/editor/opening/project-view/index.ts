export { ProjectRoute, ProjectViewError } from './project-view-error.tsx'
export { resultPathOf } from './result-path.ts'
