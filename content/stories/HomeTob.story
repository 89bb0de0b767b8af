== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Tob: [e=smile]Come in. That is a cinnamon sort of face. @TobG
== LongTimeNoSee
Tob: [e=smile]I kept a cup out. It has been warmed fourteen times. @TobL
== Settled
Tob: [e=smile]A good room for tea. The window fogs politely. @TobS
== Tap1
Tob: [e=neutral]Tin forty-four. For people who say they are fine. @Tob1
== Tap2
Tob: [e=think]The locked tin? Still empty. I thought of it when you came in. @Tob2
== Tap3
Tob: [e=neutral]Hold still. Hm. Less lemon than yesterday. @Tob3
== TapFriend
Tob: [e=shy]I ran out of names for your mood. I just call it yours. @TobF
== Wait1
Tob: [e=closed]Four minutes. No tea was ever better for being watched. @TobW
== Late
Tob: [e=smile]Night face. That wants chamomile, and nobody talking. @TobN
== Winter
Tob: [e=neutral]I've a tin called “First Snow”. It smells of nothing. Lovely. @TobI
== Birthday
Tob: [e=laugh]New tin. Your name on it. It took me all year. @TobB
== Inbox
Tob: [e=smile]You have letters. Sit down. That takes a whole cup. @TobM
