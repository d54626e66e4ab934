/** Asked of the service, and not yet answered. */
export interface Question {
  method: string;
  path: string;
  token: string;
  signal: AbortSignal;
  answer: (status?: number) => void;
}

/** For tests: the service as a panel sees it, with homes that have one room, one lamp and one scene. */
export function createFakeAccount() {
  const account = {
    homes: [1, 2],
    /** Whether it may change its homes. The scenes are closed to everybody else. */
    isAdmin: true,
    /** Answers a path in place of these homes. */
    read: null as ((path: string) => unknown) | null,
    /** Every request answers with this status; null lets none through. */
    status: 200 as number | null,
    /** Questions wait for their answer. */
    isSlow: false,
    questions: [] as Question[],
    asked: [] as string[],
    /** Hears of every question as it leaves. */
    onAsk: (_question: Question): unknown => undefined,
    serve,
  };

  function bodyOf(path: string): unknown {
    const home = Number(/\d+/.exec(path)?.[0]);
    if (path === 'family/list') return account.homes.map((pk) => ({ pk, name: `Home ${pk}` }));
    if (!account.homes.includes(home)) return null;
    const zone = { pk: home * 10, name: 'Hall' };
    const device = {
      pk: home,
      device_id: `${home}`,
      ui_type: 1,
      channels: [{ index: 0, data: {} }],
    };
    const registrations = [{ pk: home * 100, name: 'Lamp', device }];
    if (path.startsWith('family/deep')) {
      const permission = { edit: account.isAdmin };
      return { pk: home, name: `Home ${home}`, permission, zones: [{ ...zone, registrations }] };
    }
    if (path.startsWith('zone/list')) return [{ ...zone, permission: { level: 1 } }];
    return [{ pk: home * 1000, name: 'Evening' }];
  }

  function replyTo(path: string, status: number): Response {
    if (!account.isAdmin && path.startsWith('v1/scene')) return new Response('{}', { status: 403 });
    const body = (account.read ?? bodyOf)(path);
    return new Response(JSON.stringify(body), { status: status === 200 && !body ? 404 : status });
  }

  function serve(address: string, { method, headers, signal }: Request) {
    const path = address
      .replace(/.*\/api\//, '')
      .replace(/[/?].*page=.*/, (rest) => rest.split('?')[0] ?? '');
    account.asked.push(path);
    return new Promise<Response>((resolve, reject) => {
      const question: Question = {
        method,
        path,
        token: new Headers(headers).get('Authorization') ?? '',
        signal,
        answer(status = account.status ?? 0) {
          account.questions = account.questions.filter((other) => other !== question);
          if (status) resolve(replyTo(path, status));
          else reject(new Error('No connection'));
        },
      };
      account.onAsk(question);
      signal.addEventListener('abort', () => reject(signal.reason));
      if (account.isSlow) account.questions.push(question);
      else question.answer();
    });
  }

  return account;
}
