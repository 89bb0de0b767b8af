== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Gre: [e=neutral]Wind by ten. Knee says so. Left one. @GreG
== LongTimeNoSee
Gre: [e=neutral]Tied your gate shut. It kept looking out for you. @GreL
== Settled
Gre: [e=neutral]Nothing loose in here. Good. The cat? @GreS
== Tap1
Gre: [e=worried]Nineteen kites. Eighteen. It'll be back. @Gre1
== Tap2
Gre: [e=neutral]I don't rake where Ash points. Ash points everywhere. Less raking. @Gre2
== Tap3
Gre: [e=worried]Knee's quiet. Don't like it. @Gre3
== TapFriend
Gre: [e=shy]Took a spare rope. In case you blow away. @GreF
== Wait1
Gre: [e=closed]Sit by the wall. Lee side. @GreW
== Late
Gre: [e=neutral]Wind's asleep. Knee isn't. @GreN
== Winter
Gre: [e=worried]Snow by morning. Tied the wheelbarrow down. And Ash. @GreI
== Birthday
Gre: [e=smile]Knee said it was your day. It's never wrong. Here. @GreB
== Inbox
Gre: [e=neutral]Letters for you. Put a stone on them. Wind by ten. @GreM
