/** Why a command changes nothing: somebody was faster, or it could never have been right. */
export class Refusal extends Error {
  readonly status: 'conflict' | 'rejected';
  readonly code: string;

  constructor(status: Refusal['status'], code: string, message: string) {
    super(message);
    this.status = status;
    this.code = code;
  }
}
