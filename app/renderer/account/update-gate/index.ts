export { UpdateGate } from './update-gate.tsx'
