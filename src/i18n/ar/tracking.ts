import { type tracking as en } from "../en/tracking";

export const tracking: Record<keyof typeof en, string> = {
  "driver.battery.why": "راجع إعدادات البطارية قبل أن تبدأ",
  "driver.battery.ios": "اسمح بالموقع: دائمًا",
  "driver.battery.afterInterruption": "اضبط ما يلي، ثم اضغط «استئناف المشاركة».",
  "driver.battery.open": "فتح إعدادات البطارية",
  "driver.battery.manual": "تعذّر الفتح · افتح إعدادات الجوال بنفسك",
  "driver.battery.xiaomi":
    "الإعدادات › ابحث عن «التشغيل التلقائي في الخلفية» › اسمح لترفو\nمعلومات تطبيق ترفو › توفير البطارية › بدون قيود",
  "driver.battery.oppo": "معلومات تطبيق ترفو › استخدام البطارية\nاسمح بالنشاط في الخلفية وبالتشغيل التلقائي",
  "driver.battery.vivo":
    "الإعدادات › ابحث عن «التشغيل التلقائي» › اسمح لترفو\nالبطارية › اسمح باستهلاك الطاقة في الخلفية",
  "driver.battery.huawei":
    "البطارية › تشغيل التطبيقات › ترفو\nالإدارة يدويًا › اسمح بالتشغيل التلقائي والتشغيل الثانوي والتشغيل في الخلفية",
  "driver.battery.samsung":
    "البطارية › حدود استخدام الخلفية\nأزل ترفو من قائمتي السكون والسكون العميق\nأضف ترفو إلى قائمة التطبيقات التي لا تدخل في السكون أبدًا",
  "driver.battery.motorola":
    "معلومات تطبيق ترفو › البطارية\nالسماح بالاستخدام في الخلفية › بلا قيود\nالإعدادات › البطارية › توفير شحن البطارية: غير مفعّل (لأنه يوقف الموقع عندما تنطفئ الشاشة)",
  "driver.battery.tecno":
    "\u200fPhone Master › التشغيل التلقائي › اسمح لترفو\nمعلومات تطبيق ترفو › البطارية › بلا قيود",
  "driver.battery.other": "إعدادات الجوال › التطبيقات › ترفو\nالبطارية › اسمح بالاستخدام في الخلفية",
  "driver.health.title": "حالة التتبع",
  "driver.health.sampling": "التسجيل: {mode}",
  "driver.health.sampling.trip": "في رحلة · GPS كل ثانية",
  "driver.health.sampling.moving": "أثناء السير · GPS كل 5 ثوانٍ، وموقع كل 15 ثانية",
  "driver.health.sampling.parked": "متوقف · قراءة كل 30 ثانية، وموقع كل دقيقة",
  "driver.health.sampling.unknown": "غير مؤكد",
  "driver.health.sampling.off": "لا يعمل",
  "driver.health.lastFix": "آخر قراءة للموقع: {age}",
  "driver.health.age.none": "لا توجد بعد",
  "driver.health.age.seconds": "قبل {n} ث",
  "driver.health.age.minutes": "قبل {n} د",
  "driver.health.queued": "مواقع بانتظار الإرسال: {count}",
  "driver.health.battery": "تحسين البطارية: {state}",
  "driver.health.battery.exempt": "ترفو مستثنى",
  "driver.health.battery.standard": "عادي (غير مستثنى)",
  "driver.health.battery.restricted": "الجوال يقيّد العمل في الخلفية",
  "driver.health.battery.unknown": "غير معروف",
  "driver.health.powerSave": "توفير شحن البطارية مفعّل · قد يؤخر الجوال إرسال المواقع",
  "driver.health.saverBlocks": "توفير شحن البطارية مفعّل · يتوقف الموقع عندما تنطفئ الشاشة",
  "driver.blocker.title": "سيتوقف التتبع",
  "driver.blocker.battery_saver_location":
    "توفير شحن البطارية يوقف الموقع عندما تنطفئ الشاشة. لا يستطيع ترفو مشاركة موقعك والجوال في جيبك.",
  "driver.blocker.background_restricted": "الجوال يقيّد ترفو في الخلفية، وسيوقف خدمة المشاركة.",
  "driver.blocker.fix.battery_saver_location":
    "أوقف توفير شحن البطارية: الإعدادات › البطارية › توفير شحن البطارية › استخدام توفير شحن البطارية: غير مفعّل. وأوقف جدولته أيضًا.",
  "driver.blocker.fix.background_restricted":
    "معلومات تطبيق ترفو › البطارية › السماح بالاستخدام في الخلفية › بلا قيود",
  "driver.blocker.open.battery_saver_location": "فتح توفير شحن البطارية",
  "driver.blocker.open.background_restricted": "فتح إعدادات البطارية لترفو",
  "driver.blocker.throttle": "عندما تنطفئ الشاشة يرسل الجوال موقعًا واحدًا كل 30 دقيقة.",
  "driver.blocker.screen.why":
    "أثناء الشحن يستطيع ترفو إبقاء الشاشة مضاءة وخافتة ليستمر تحديد الموقع في هذه الرحلة. الشاشة تستهلك البطارية أكثر من GPS، فأبقِ الشاحن موصولًا.",
  "driver.blocker.screen.hold": "إبقاء الشاشة مضاءة أثناء الشحن",
  "driver.blocker.screen.release": "السماح بإطفاء الشاشة",
  "driver.blocker.screen.held": "تبقى الشاشة مضاءة ما دام ترفو مفتوحًا",
  "driver.blocker.later": "ليس الآن · ذكّرني بعد 10 دقائق",
  "driver.diagnostics.notice":
    "يجهّز ترفو تقرير التطبيق تلقائيًا بعد حادث محتمل أو عند انقطاع التتبع. ويمكنك أيضًا إرسال تقرير بنفسك. في التقرير إصدار التطبيق وفئة طراز الجوال وإصدار النظام وتغيّرات التتبع وأحدث رموز الأخطاء وعدد المواقع المحفوظة والمرسلة. ولا توجد فيه إحداثيات. يحتفظ ترفو بالتقارير 7 أيام، ويسجّل اسم من أرسلها في سجل المراجعة. ويمكن للمنسّق والمديرين المصرّح لهم رؤية تنبيه بانقطاع التتبع في دوامك الحالي.",
  "driver.diagnostics.send": "إرسال تقرير التطبيق",
  "driver.diagnostics.queued": "حُفظ التقرير · سيُرسل",
  "driver.diagnostics.failed": "لم يُحفظ التقرير · حاول مجددًا",
  "driver.diagnostics.line": "تقرير التطبيق مفعّل",
  "driver.recovery.location_disabled": "الموقع غير مفعّل",
  "driver.recovery.approximate_location": "الموقع الدقيق غير مفعّل",
  "driver.recovery.permission_lost": "اسمح بالموقع: طوال الوقت",
  "driver.recovery.notification_denied": "الإشعارات غير مفعّلة",
  "driver.recovery.foreground_notice_missing": "إشعار المشاركة غير ظاهر",
  "driver.recovery.rebooted": "أُعيد تشغيل الجوال",
  "driver.recovery.service_stopped": "توقفت خدمة الموقع",
  "driver.recovery.location_stale": "توقف تحديث الموقع",
  "driver.recovery.background_restricted": "قد تمنع إعدادات البطارية المشاركة",
  "driver.recovery.unknown": "توقفت المشاركة لسبب غير معروف",
  "driver.recovery.watchdog": "المشاركة تعمل · الفحص التلقائي غير متاح",
  "driver.recovery.action.watchdog": "إعادة الفحص",
  "driver.recovery.action.app": "فتح إعدادات ترفو",
  "driver.recovery.action.location": "فتح إعدادات الموقع",
  "driver.recovery.action.restart": "استئناف المشاركة",
  "driver.recovery.permission_lost_ios": "اسمح بالموقع: دائمًا",
  "driver.sheet.whyLocation.title": "لماذا يُحفظ الموقع",
  "driver.sheet.whyLocation.body":
    "يُحفظ موقعك مرة واحدة مع كل خطوة توصيل.\nتُسجَّل الخطوات بدونه أيضًا.\nأثناء الدوام يُطبَّق إشعار التتبع: حسابي › إشعار التتبع.",
  "driver.sheet.measurements.title": "قياسات الرحلة",
  "driver.sheet.measurements.body":
    "البيانات السابقة لتحديث نظام الرصد غير مؤكدة.\nلا يتوفر مجموع للرحلة كلها.\nتُحسب المسافة والأحداث منذ التحديث.",
  "driver.sheet.safetyQueue.title": "بانتظار الإرسال",
  "driver.sheet.safetyQueue.body":
    "بيانات السلامة محفوظة على هذا الجوال.\nتُرسل تلقائيًا، وتُعاد محاولة إرسال بعض السجلات مرة في اليوم.\nتبقى بعد تسجيل الخروج، وتُرسل عندما تسجّل الدخول مجددًا.",
  "driver.sheet.diagnostics.title": "تقرير التطبيق",
  "driver.sheet.diagnostics.body":
    "يُحفظ تقرير للإرسال بعد حادث محتمل أو انقطاع في التتبع. ويمكنك إرسال تقرير بنفسك.\nفيه إصدارات التطبيق والجوال والنظام وتغيّرات التتبع ورموز الأخطاء وأعداد المواقع. بدون إحداثيات.\nيُحفظ 7 أيام، ويبيّن سجل المراجعة من أرسله. ويرى المنسّق والمديرون المصرّح لهم تنبيهات الانقطاع في دوامك.",
  "driver.sheet.battery.title": "إعدادات البطارية",
  "driver.sheet.battery.body": "قد تتوقف المشاركة مؤقتًا والجوال مقفل. تختلف القوائم من جوال إلى آخر.",
  "driver.sheet.iosLocation.title": "الموقع على الآيفون",
  "driver.sheet.iosLocation.body":
    "يلزم ذلك عندما تكون الشاشة مقفلة.\nاختر «السماح أثناء استخدام ترفو» ثم «دائمًا».\nاخترت «السماح مرة واحدة»؟ الإعدادات › الخصوصية والأمن › خدمات الموقع › ترفو.",
  "driver.sheet.autoChecks.title": "الفحص التلقائي",
  "driver.sheet.autoChecks.body":
    "لن يصلك تنبيه إذا توقفت المشاركة وترفو مغلق.\nالمشاركة ما زالت تعمل.\nاضغط «إعادة الفحص».",
  "driver.sheet.officeTv.title": "شاشة المكتب",
  "driver.sheet.permissions.title": "الأذونات",
  "driver.sheet.permissions.body":
    "أندرويد: اسمح بالموقع «طوال الوقت»، وبالإشعارات.\nآيفون: اسمح بالموقع «دائمًا».",
  "driver.sheet.turnOnLocationIos.body":
    "الإعدادات › الخصوصية والأمن › خدمات الموقع › تفعيل.\nارجع إلى ترفو وابدأ المشاركة.",
  "driver.sheet.safetyUploads.body":
    "المعلّقة: سجلات عادية لرحلة لا يعرفها النظام.\nتبقى على هذا الجوال وتُعاد محاولة إرسالها مرة في اليوم.\nأما تنبيهات الحوادث لرحلة غير معروفة فتُعاد محاولة إرسالها كل ساعة.",
  "driver.sheet.drivingEvents.body":
    "تُحذف الأحداث المرسلة من هذا الجوال.\nالسطر: الوقت · الحدث · الذروة · سرعة البداية · المصدر.",
  "driver.sheet.sensorReport.title": "تقرير الحساسات · حساب تجريبي",
  "driver.sheet.crashStatus.title": "حالة فحص السلامة",
  "driver.sheet.crashStatus.body":
    "لم ترد في الوقت المحدد؟ يصل التنبيه إلى المنسّق بعد إرساله.\n«لم يُرسل بعد» تعني أنه محفوظ على هذا الجوال، ويُرسل عند توفر الشبكة.\nما زال بإمكانك تغيير ردّك.",
};
