== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Eug: [e=shy]Good evening. Please don't pour yet. @EugG
== LongTimeNoSee
Eug: [e=smile]He hid in the milk jug when you left. He's been looking out. @EugL
== Settled
Eug: [e=neutral]He likes this room. There's a draught, and he thinks it's him. @EugS
== Tap1
Eug: [e=worried]He doesn't come when he's called. He comes when it's tea. @Eug1
== Tap2
Eug: [e=neutral]Warm pot: he's in. Hot pot: he's cross. @Eug2
== Tap3
Eug: [e=surprised]Was that a sneeze? Whose? Mind the curtains! @Eug3
== TapFriend
Eug: [e=shy]He falls asleep on your sleeve. He's never done that with me. @EugF
== Wait1
Eug: [e=closed]Sh. He's breathing. That's the lid. @EugW
== Late
Eug: [e=shy]He sleeps now. Please close the door slowly. Slower. @EugN
== Winter
Eug: [e=smile]In winter he's useful. He sneezed, and we had a fire. @EugI
== Birthday
Eug: [e=smile]He lit your candles. And the table. Happy birthday. @EugB
== Inbox
Eug: [e=worried]You have letters. He breathed on one. Only on the corner. @EugM
