== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Col: [e=neutral]Good evening. You are here. I can prove it. @ColG
== LongTimeNoSee
Col: [e=smile]I marked you as an island. It looked right. @ColL
== Settled
Col: [e=neutral]This room is larger than on my map. I'll speak to the map. @ColS
== Tap1
Col: [e=smug]Two of my places have been found. I was first. They were second. @Col1
== Tap2
Col: [e=worried]Ian fits on no map. I've tried him as a lake. @Col2
== Tap3
Col: [e=neutral]That isn't a stain. That's the coast. @Col3
== TapFriend
Col: [e=shy]I leave a white spot where you stand. In case you surprise me. @ColF
== Wait1
Col: [e=closed]Roughly nothing is happening. I'd say within ten metres. @ColW
== Late
Col: [e=neutral]The corridor is longer at night. I measured. Twice. @ColN
== Winter
Col: [e=worried]Snow has moved all the edges. My map was right in May. @ColI
== Birthday
Col: [e=smile]I named a bay after you. We still have to find it. @ColB
== Inbox
Col: [e=smug]You have letters. They found your door. My map has it elsewhere. @ColM
