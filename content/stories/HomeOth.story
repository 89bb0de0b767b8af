== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Oth: [e=neutral]Evening. Your heel's loose. Give it here. @OthG
== LongTimeNoSee
Oth: [e=neutral]Oiled your door while you were away. Nobody opened it. Still. @OthL
== Settled
Oth: [e=neutral]Good hinges. The rest is decoration. @OthS
== Tap1
Oth: [e=neutral]Hear that? That's a sound table. @Oth1
== Tap2
Oth: [e=worried]It's not broken. It's thinking about it. @Oth2
== Tap3
Oth: [e=neutral]Royce bent another one. I make them straight. That's my half. @Oth3
== TapFriend
Oth: [e=shy]You don't need mending. I checked. @OthF
== Wait1
Oth: [e=closed]Don't mind me. I'm listening to the stove. @OthW
== Late
Oth: [e=neutral]Stairs creak. Third one. Let it. Tells me who's home. @OthN
== Winter
Oth: [e=neutral]Pipes knock when it's cold. I knock back. @OthI
== Birthday
Oth: [e=shy]Fixed your lamp. It wasn't broken. Now it never will be. @OthB
== Inbox
Oth: [e=neutral]Letters for you. Knocked on the box. Sounds full. @OthM
