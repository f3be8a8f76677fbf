export { repairProject } from './repair-project.ts'
