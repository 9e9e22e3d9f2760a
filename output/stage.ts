// Draws text scenes on a stage.
export {}
