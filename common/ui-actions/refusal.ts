// A press came too late for what its button said: by now the button says what else has to be done, and does it.

export class Refusal extends Error {}
