/**
 * What a phrase does around an item:
 * - `needs`: says that the customer needs something. In front of a quantity, whatever stands before it is talk, too.
 * - `wants`: asks in front of an item or behind it. A number between is a quantity.
 * - `asks`: the same, but a number behind it may be a size, as in "price for 316 sheet".
 * - `price`: the same behind an item only, since in front it may begin a name («كم بلاستيك» is a plastic sleeve).
 * - `polite`: greets or thanks on either side.
 * - `talk`: counts only beside the others. Next to the item it belongs to its name, as in "I beam" and «وصلة لي».
 * - `goods`: stays whole, since it names something or says that there is none.
 */
export type AskingRole = "needs" | "wants" | "asks" | "price" | "polite" | "talk" | "goods";

/**
 * Splits each string on its own at a comma with exactly one blank, then joins the results into one
 * flat list, so phrases("to buy, to get", "send") gives "to buy", "to get" and "send". A phrase
 * therefore can't run on from one string into the next, and no string needs a comma at its end: a
 * closing ", " would add an empty phrase, which asking-phrases.ts already lists as talk for words
 * made only of signs. A comma without its blank would leave two phrases as one. Blanks inside a
 * phrase stay, since asking-phrases.ts splits there to match word by word.
 */
const phrases = (...lists: string[]): readonly string[] => lists.flatMap((list) => list.split(", "));

/** Each phrase once, as `normalizeArabic` leaves it and without a leading «و». */
export const ASKING_PHRASES: Readonly<Record<AskingRole, readonly string[]>> = {
  needs: phrases(
    "need, i need, we need, needs, want, i want, we want, wants, require, requires, please send, pls send",
    "kindly send, please supply, kindly supply, kindly arrange, please arrange, please provide",
    "kindly provide, interested in buying",
    "ابغي, ابغا, ابغ, ابي, ابا, نبغي, نبغا, نبي, نبا, بغيت, بغينا, اريد, نريد, ودي, ودنا, بدي, بدنا, عايز",
    "عايزه, عايزين, عاوز, عاوزه, عاوزين, محتاج, محتاجه, محتاجين, احتاج, نحتاج, محتاج الي, احتاج الي",
    "نحتاج الي, يلزمني, يلزمنا, لازمني, لازمنا, مطلوب, المطلوب, يبي, يبغي, يبغا, يحتاج",
  ),
  wants: phrases(
    "needed, wanted, wanna, required, requirement, would like, id like, looking for, searching for, im after",
    "i will take, ill take, can i have, can we have, could i have, could we have, may i have, can i get",
    "can we get, could i get, could we get, can i, can we, can you, can u, could you, could u",
    "can you supply, can u supply, can you deliver, to buy, to order, to purchase, to get, to have",
    "to request, to supply, supply of, send, give, give me, get me, bring, me, us, add, arrange, provide",
    "offer, enquiry, inquiry, also, each, the following, following, below, please, pls, plz, plse, plss",
    "pleas, kindly, please reply, pls reply, let me know, please advise, pls advise, pls confirm, urgent",
    "urgently, immediately, asap, as soon as possible, today, tomorrow, by today, by tomorrow, with delivery",
    "including delivery, delivered, sir, sirs, madam, maam, mam, bro, bhai, bhaijan, bhaiya, bhai saab",
    "sir ji, chahiye, chaiye, chahie, chaheye, mujhe, dedo, bhejo, bhej do, abgha, abghi, abi, nabgha, nabi",
    "buying",
    "نود, اود, ابيك, ابغاك, ابغاه, ابغاها, ابيه, ابيها, نبيه, نبيها, نبغاه, نبغاها, اطلب, نطلب, الطلب",
    "الطلبيه, للطلب, للطلبيه, عندي طلب, عندي طلبيه, عندي استفسار, اشتري, نشتري, شراء, بشراء, في الحصول علي",
    "هذا, هذي, هذه, ممكن, ياليت, يا ليت, عطني, عطنا, اعطني, اعطنا, اعطيني, اعطينا, عطيني, عطينا, عطوني",
    "عطونا, اعطوني, اعطونا, تعطيني, تعطينا, تعطوني, تعطونا, هات, هاتلي, هاتوا, جيب لي, جيبلي, وفر, وفر لي",
    "وفروا, دبر, دبر لي, حضر لي, حط لي, ضيف, ضيف لي, اضف, اضف لي, زود, زود لي, زود علي الطلب, ارسل, ارسل لي",
    "ارسلي, ارسلي لي, ارسلوا, ارسلوا لي, ارسلولي, ترسل, ترسل لي, ترسلي, ترسلوا, ابعت, ابعتلي, ابعث, دزلي",
    "طرش, طرشلي, جهز, جهز لي, جهزوا, جهزلي, جهزولي, تجهز, تجهز لي, تجهزون, تجهزون لي, زودونا, تزويدنا",
    "بتزويدنا, تزويدي, تزودونا, سعر, اسعار, بسعر, باسعار, لسعر, سعر الحبه, سعر المتر, سعر الطن, سعر الكيس",
    "سعر الكرتون, سعر اللفه, سعر جمله, سعر الجمله, اخر سعر, افضل سعر, احسن سعر, ارخص سعر, عرض سعر, عرض سعر ل",
    "عرض اسعار, بعرض سعر, تسعيره, تسعيره ل, تسعير, بتسعيره, لتسعير, تسعر, تسعر لي, تسعروا, قول لي, قولي",
    "عندك, عندكم, عندكو, عندكن, لديك, لديكم, معكم, في المحل, منك, منكم, لنا, للمشروع, التالي, كالتالي, الاتي",
    "كالاتي, لو, سمحت, لو سمحت, لو سمحتم, لو سمحتوا, لو سمحتي, لو تكرمت, لو تكرمتم, اذا تكرمت, اذا سمحت",
    "اذا ممكن, من فضلك, من فضلكم, فضلا, بعد اذنك, رجاء, الرجاء, تكفي, تكفون, ضروري, ضروري جدا, مستعجل, عاجل",
    "بسرعه, في اسرع وقت, باسرع وقت, اليوم, بكره, الصبح, قبل الظهر, بعد الظهر, قبل العصر, بعد العصر, الان",
    "الحين, مع التوصيل, شامل التوصيل, توصيل للموقع, زودني, زيد, زيد لي, شوف, شوف لي, تشوف, تشوف لي, كمان, ايضا, عاجل جدا, بشكل عاجل",
  ),
  asks: phrases(
    "how much, much is, do you have, do u have, do you sell, do u sell, do you keep, do you stock",
    "do you still have, do you charge, you have, u have, have you, have you got, got any, u got, you got",
    "is there, are there, is, are, does, any, some, need a, i need a, want a, i want a, looking for a",
    "give me a, an, the, of, for, your, this, these, interested in, asking about, how about, what about",
    "want to know, can i know, may i know, quote, qoute, quotation, quotations, rfq, kitna, kitne, kitne ka",
    "bkm, bikam, bkam, kam se3 r, 3 ndkm, 3 ndk, 3 endkom",
    "بكم, بكم الحبه, كم السعر, السعر كم, وش سعر, ايش سعر, شو سعر, شلون سعر, ما سعر, ما هو سعر, كم تكلفه",
    "كم قيمه, كم يكلف, كم يكلفني, كم تكلف, كم يطلع, كم يطلع علي, كم تطلع, تكلفه, كلفه, بكام, بقديش, بقديه, قديش",
    "قديه, اديش, اديه, قداش, بيش, شكد, شقد, هل, يوجد, توجد, متوفر, متوفره, متوفرين, يتوفر, تتوفر, بتوفر, متاح",
    "متاحه, موجود, موجوده, موجودين, في عندك, في عندكم, فيه عندك, فيه عندكم, تبيع, تبيعون, تبيعوا, بتبيعوا, عن",
    "بخصوص",
  ),
  price: phrases(
    "price, prices, pirce, pricing, rate, rates, cost, costs, best price, with best price, last price",
    "final price, lowest price, best rate, last rate, how much each, price each, each price, price per piece",
    "per piece price, price per pc, price per pcs, what, whats, in stock, on stock, any stock, ready stock",
    "still available, available, avilable, availble, avaliable, avail, availability, available or not",
    "in stock or not, on stock or not, with vat, including vat, vat included, ka price, ka rate, ki price",
    "ka rate kya, kya rate, hai, hai kya, kya hai, batao, bata do, milega, mil jayega",
    "السعر, الاسعار, سعره, سعرها, سعرهم, سعركم, وش سعره, وش سعرها, ايش سعره, ايش سعرها, شو سعره, شو سعرها, كم",
    "كم اخر شي, كم الاجمالي, كم المجموع, كم يصير, كم تصير, بكم تصير, التكلفه, الحساب, يكلف, تكلف, يطلع, تطلع",
    "فيه, منه, اذا موجود, اذا متوفر, لو موجود, لو متوفر, شامل الضريبه, مع الضريبه, بالجمله",
  ),
  polite: phrases(
    "this is, i am, im, انا, i hope you are fine, hello, hi, hey, hlo, helo, hi there, hello there, hi team, hello team, hi all, hello all, dear, dear team",
    "dear all, sales team, respected, friend, my friend, greetings, greetings of the day, how are you",
    "hope you are well, hope you are doing well, to whom it may concern, good morning, good afternoon",
    "good evening, good day, salam, salaam, slm, aoa, assalamualaikum, asalamualaikum, assalamu, assalam",
    "assalam o alaikum, alaikum, alaykum, alikum, thanks, thank you, thankyou, thank u, many thanks",
    "thank you so much, thx, tnx, tks, thnx, very much, in advance, regards, best regards, kind regards",
    "awaiting your reply, waiting for your reply, ok, okay, yes, noted, sorry",
    "معك, معاك, السلام, سلام, السلام عليكم, سلام عليكم, عليكم السلام, رحمه الله, رحمت الله, بركاته, مرحبا, مرحبا بك",
    "مرحبتين, اهلا, اهلا بك, اهلين, سهلا, هلا, هلا بك, هلا والله, هلا وغلا, ياهلا, هلو, الو, حياك الله",
    "حياكم الله, حي الله, الله يحييك, صباح الخير, صباح النور, صباح الورد, صباح الفل, الله يصبحك بالخير",
    "صباحك الله بالخير, مساء الخير, مساء النور, مساء الورد, مسا الخير, مساك الله بالخير, اسعد الله صباحك",
    "اسعد الله مساءك, كيف حالك, كيف حالكم, كيف الحال, كيف الامور, كيفك, كيفكم, شلونك, شلونكم, شخبارك, اخبارك",
    "اخباركم, ازيك, ازيكم, عامل ايه, عساك بخير, عساكم بخير, عساك طيب, الله يعطيك العافيه, الله يعطيكم العافيه",
    "يعطيك العافيه, يعطيكم العافيه, الله يعافيك, الله يقويك, قواك الله, الله يسعدك, الله يسعدكم, الله يحفظك",
    "الله يحفظكم, الله يخليك, الله يرضي عليك, الله يبارك فيك, يبارك فيك, بارك الله فيك, الله يوفقك",
    "الله يرحم والديك, بالله, بالله عليك, يارب, جزاك الله خير, جزاك الله خيرا, جزاكم الله خير, الله يجزاك خير",
    "ما قصرت, تحيه طيبه, تحياتي, وبعد, شكرا, الف شكر, شكرا لك, شكرا لكم, شكرا جزيلا, مع الشكر, جزيل الشكر",
    "خالص الشكر, الشكر, التقدير, مشكور, مشكورين, مقدما, تسلم, تسلمون, يا, ياغالي, يالغالي, ياباشا, ياخي, ياخوي",
    "طويل العمر, حبيبي, عزيزي, اخوي, اخي, اختي, خوي, الغالي, العزيز, الكريم, الاخوه الكرام, الساده الكرام",
    "جميعا, استاذ, استاذي, مهندس, طيب, تمام, اوكي",
  ),
  talk: phrases(
    "customer, client, i, a, we, you, u, am, ye, it, my, our, all, team, brother, boss, could, may, will, would, if, in, on",
    "be informed, be informed that, as discussed, to, and, plus, as, per, with, just, do, be, let, know, tell, share, submit, inform, confirm, advise, check",
    "request, order, buy, purchase, best, last, final, lowest, total, attached, item, items, material",
    "materials, list, find, now, again, same, last time, still, possible, full, details, discount, ji, ka, ki",
    "kya",
    "العميل, الزبون, ابو, لي, لك, لكم, ان, و, هو, هي, ما, من, مع, في, هاي, كنت, ليت, افضل, احسن, ارخص, اقل, انسب, اخر, عرض, خصم",
    "اعرف, نعرف, اسال, اسالك, استفسر, استفسار, ارجو, نرجو, نامل, يرجي, التكرم, حاب, حابين, ارغب, نرغب, اخذ",
    "ناخذ, افيدونا, افيدوني, سجل, اكتب, وش, ايش, شو, ايه, شلون, الحبه, القطعه, الواحد, الواحده, المتر, الطن",
    "الكيس, الكرتون, اللفه, طلب, طلبيه, المواد, للمواد, الاصناف, للاصناف, التاليه, الاتيه, ادناه, المرفقه",
    "المرفق",
  ),
  goods: phrases(
    "add on, hi bay, hi gloss, hi tech, hi vis, price tag, flow rate, thank you card, thank you sticker",
    "thank you for, thanks for, good morning towel, in line, on off, do it yourself, not available",
    "not in stock, not required, not needed, no need, not need, dont need, do not need, no longer need, dont want",
    "بطاقه سعر, بطاقه السعر, بطاقه شكرا, لوحه اسعار, نص كم, منشفه صباح الخير, خوذه مهندس, شكرا علي, وين طلبي",
    "وين الطلب, غير متوفر, غير متوفره, غير موجود, مو متوفر, مو موجود, مش متوفر, مش موجود, ما ابي, ما ابغي",
    "ما نبي, ما نبغي, ما نريد, ما احتاج, ما نحتاج, لا احتاج, لا نحتاج, لا نريد, عاد نحتاج, مو محتاج, ما يبي",
  ),
};
