== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Aug: [e=neutral]Hold that. No, above you. Higher. Good evening. @AugG
== LongTimeNoSee
Aug: [e=smile]It waned the whole time you were away. I told it off. @AugL
== Settled
Aug: [e=neutral]The window is too small. Open the roof a little. @AugS
== Tap1
Aug: [e=worried]Don't move! ...It moved. @Aug1
== Tap2
Aug: [e=neutral]Four hundred moons. In all of them it is just leaving. @Aug2
== Tap3
Aug: [e=smug]Zachary's stars are in the way. I've asked for twenty fewer. @Aug3
== TapFriend
Aug: [e=shy]I painted you in by mistake. It's the first one that holds still. @AugF
== Wait1
Aug: [e=closed]Wait, cloud. I am still mixing your grey. @AugW
== Late
Aug: [e=neutral]The moon is going down. I did not allow that. @AugN
== Winter
Aug: [e=smug]Snow paints everything white. Lazy. Good light, though. @AugI
== Birthday
Aug: [e=smile]I painted you a moon. It's yours. Hold it higher. @AugB
== Inbox
Aug: [e=think]You have letters. Hold one up. Higher. ...Now read it. @AugM
