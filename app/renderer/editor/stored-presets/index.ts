export { storedProjectOf } from './stored-project.ts'
