/** What the maker says about its products, by the English text. */
export const CATALOGUE: Readonly<Record<string, string>> = {
  'Your home in one place': 'همهٔ خانه در یک جا',
  'Lights, curtains and heating of every room, a tap away.':
    'چراغ، پرده و گرمایش هر اتاق، با یک لمس.',
  'Scenes that run themselves': 'سناریوهایی که خودشان اجرا می‌شوند',
  'Let the house get ready for the evening by itself.': 'بگذارید خانه خودش برای شب آماده شود.',

  'United Kingdom': 'بریتانیا',
  Iran: 'ایران',
  Germany: 'آلمان',

  Lighting: 'روشنایی',
  'Comfort and power': 'آسایش و برق',
  Security: 'امنیت',

  'Smart plug': 'پریز هوشمند',
  'One-gang switch': 'کلید تک‌پل',
  'Two-gang switch': 'کلید دوپل',
  'Three-gang switch': 'کلید سه‌پل',
  'Four-gang switch': 'کلید چهارپل',
  'Cooler controller': 'کنترلر کولر',
  Thermostat: 'ترموستات',
  'Curtain motor': 'موتور پرده',
  'Metering plug': 'پریز با کنتور مصرف',
  'Light strip': 'نوار نوری',
  'Sound monitor': 'صداسنج',
  'Infrared remote': 'ریموت مادون‌قرمز',
  'Bathroom switch': 'کلید سرویس بهداشتی',
  'One-gang dimmer': 'دیمر تک‌کاناله',
  'Two-gang dimmer': 'دیمر دوکاناله',
  Bridge: 'پل ارتباطی',
  'Shutter motor': 'موتور کرکره',
  'Double shutter motor': 'موتور کرکرهٔ دوتایی',
  'Two-axis blind motor': 'موتور پردهٔ دومحوره',
  'Relay box': 'جعبهٔ رله',
  'Sliding curtain motor': 'موتور پردهٔ ریلی',
  'Double sliding curtain motor': 'موتور پردهٔ ریلی دوتایی',
  'Radio remote': 'ریموت رادیویی',
  'Boiler controller': 'کنترلر پکیج',
  'Bathroom switch with blind': 'کلید سرویس بهداشتی با کرکره',
  'Hotel-room controller': 'کنترلر اتاق هتل',
  'Towel dryer': 'حوله‌خشک‌کن',
  'Hotel-room controller with tea and coffee': 'کنترلر اتاق هتل با چای و قهوه',
  'Curtain group controller': 'کنترلر گروه پرده',
  Doorbell: 'زنگ در',
  'Modbus gateway': 'گیت‌وی مدباس',

  'Hold the button for five seconds, until the light blinks quickly.':
    'دکمه را پنج ثانیه نگه دارید تا چراغ تند چشمک بزند.',
  'A device that was set up before has to be reset first: hold the button for ten seconds.':
    'دستگاهی که پیش‌تر راه‌اندازی شده است اول باید بازنشانی شود: دکمه را ده ثانیه نگه دارید.',
  'Makes any appliance of up to 3,500 watts smart.': 'هر وسیله‌ای تا ۳۵۰۰ وات را هوشمند می‌کند.',
  'Switches off by itself after a time that you choose.':
    'پس از زمانی که شما تعیین می‌کنید، خودش خاموش می‌شود.',
  'Plug it into a socket near the router for the set-up.':
    'برای راه‌اندازی، آن را به پریزی نزدیک مودم بزنید.',
  'Afterwards it works in any room with Wi-Fi.':
    'بعد از آن در هر اتاقی که وای‌فای دارد کار می‌کند.',
  'A touch switch that fits the wall box you already have.':
    'کلید لمسی که در همان قوطی کلید روی دیوار جا می‌گیرد.',
  'Works by hand, from the app and in scenes.': 'با دست، از برنامه و در سناریوها کار می‌کند.',
  'Switch the fuse off before you open the wall box.':
    'پیش از باز کردن قوطی کلید، فیوز را قطع کنید.',
  'Connect the live wire to L and the lamp to L1.': 'سیم فاز را به L و سیم چراغ را به L1 ببندید.',
  'Keeps the room at the temperature you like.': 'اتاق را در دمای دلخواه شما نگه می‌دارد.',
  'Controls a fan coil with three speeds, for heating and for cooling.':
    'فن‌کویل سه‌سرعته را برای گرمایش و سرمایش کنترل می‌کند.',
  'Hang it at eye level, away from windows and radiators.':
    'آن را هم‌سطح چشم و دور از پنجره و رادیاتور نصب کنید.',
  'The temperature settles half an hour after the first start.':
    'دما نیم ساعت پس از اولین روشن شدن ثابت می‌شود.',
  'Touch the fan and the mode sign together until the display shows AP.':
    'علامت فن و علامت حالت را با هم لمس کنید تا نمایشگر AP را نشان دهد.',
  'The display goes back to normal after three minutes.':
    'نمایشگر پس از سه دقیقه به حالت عادی برمی‌گردد.',
  'Opens and closes curtains of up to 50 kilograms, quietly.':
    'پرده‌های تا ۵۰ کیلوگرم را بی‌صدا باز و بسته می‌کند.',
  'A gentle pull by hand starts it as well.': 'با کشیدن آرام پرده با دست هم به راه می‌افتد.',
  'Clip the motor to the end of the rail.': 'موتور را به انتهای ریل ببندید.',
  'Set the travel time in the app, so that the curtain stops where it should.':
    'زمان حرکت را در برنامه تنظیم کنید تا پرده در جای درست بایستد.',
  'Five metres of light in any colour.': 'پنج متر نور به هر رنگی که بخواهید.',
  'Can be cut every ten centimetres, at the marks.':
    'هر ده سانتی‌متر، از روی علامت‌ها بریده می‌شود.',
  'Clean the surface before you stick the strip on.': 'پیش از چسباندن نوار، سطح را تمیز کنید.',
  'Leave the controller where air reaches it.': 'کنترلر را جایی بگذارید که هوا به آن برسد.',
  'Dims LED lamps without flicker.': 'نور چراغ‌های LED را بدون لرزش کم و زیاد می‌کند.',
  'Remembers the brightness that you used last.': 'آخرین شدت نور را به یاد می‌سپارد.',
  'Use lamps that are marked as dimmable.':
    'چراغ‌هایی به کار ببرید که روی آن‌ها «قابل دیم» نوشته شده است.',
  'Together they may need up to 200 watts.': 'توان همهٔ چراغ‌ها با هم تا ۲۰۰ وات مجاز است.',

  'Switching is quicker and the device reconnects sooner.':
    'دستگاه سریع‌تر پاسخ می‌دهد و زودتر دوباره وصل می‌شود.',
  'Keep the device powered until the update has finished.':
    'تا پایان به‌روزرسانی، برق دستگاه را قطع نکنید.',
  'Faster switching. Quicker reconnection after a power cut.':
    'پاسخ سریع‌تر. اتصال دوبارهٔ زودتر پس از قطع برق.',
};
