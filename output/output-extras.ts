// Notice, clock, stage message and broadcast background.
export {}
