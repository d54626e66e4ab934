import '../cloud/main.ts';
