export { ProjectGate } from './project-gate.tsx'
