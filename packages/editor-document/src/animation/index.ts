export { BackgroundAnimation, PhaseAnimation, stepsFitWindow } from './phase-animation.ts'
export { AnimationStep, animationSteps, BackgroundPose, Pose } from './pose.ts'
export {
  ScheduledTextAnimation,
  TextAnimation,
  TextSchedule,
  TimedTextAnimation,
} from './text-animation.ts'
export { RangeSelector, TextSplit, TextStagger, WigglySelector } from './text-split.ts'
export {
  type AnimationMode,
  animationProgressKey,
  type AnimationResult,
  evaluateTextAnimator,
} from './evaluate-animator.ts'
export { evaluateBackgroundAnimation } from './evaluate-background.ts'
export { evaluateScheduledAnimations } from './evaluate-scheduled.ts'
export { rangeSelectorAmount, seededShuffle, wigglySelectorAmount } from './selector-amounts.ts'
export {
  type AnimationElement,
  type AnimationTime,
  type AnimationWindows,
  animationWindows,
  type PhaseMotion,
} from './windows.ts'
