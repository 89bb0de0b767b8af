== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Hub: [e=laugh]You're here! You know Margaret! Margaret, you know everyone! @HubG
== LongTimeNoSee
Hub: [e=smile]Edmund asked for you daily! Edmund is the blue one! @HubL
== Settled
Hub: [e=neutral]A bit warm for some of us! Not for me! For Beatrice! @HubS
== Tap1
Hub: [e=smile]I visit at nine! They like a regular face! @Hub1
== Tap2
Hub: [e=surprised]Eat? One does not eat Gerald! One has Gerald round! @Hub2
== Tap3
Hub: [e=worried]Hector has Margaret on his board! She says she's winning! @Hub3
== TapFriend
Hub: [e=shy]FirstName! I named one after you! She's young! Give her eight months! @HubF
== Wait1
Hub: [e=neutral]Don't hurry on my account! I'm with cheese people, we're patient! @HubW
== Late
Hub: [e=closed]Shh! Margaret is ripening! You can hear it! Almost! @HubN
== Winter
Hub: [e=laugh]Cold is good! For them! Come closer, you aren't a cheese! @HubI
== Birthday
Hub: [e=laugh]Everybody's here! Margaret! Edmund! The small blue one! @HubB
== Inbox
Hub: [e=laugh]Letters for you! Margaret can't wait! She's nearly ripe! @HubM
