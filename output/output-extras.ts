// The settings of notice, projection clock, stage message and broadcast background, and what shows them.
export {}
