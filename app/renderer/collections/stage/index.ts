export { ResultStage } from './result-stage.tsx'
