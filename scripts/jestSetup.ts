process.env.TZ ??= 'Asia/Tehran';

export {};
