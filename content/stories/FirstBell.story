== Start
> BGM Home FADE=2 FADEOUT=1
> BACKGROUND academy in 1
> UILAYER Stairs
> ACTOR Ian POS=Right EXPRESSION=smile
> ACTOR Col POS=Left EXPRESSION=neutral
Ian: This is the staircase. Fourteen steps on Mondays. Hold the rail. @fb01
Ian: [e=shy]It isn't much of a tour. I have been looking forward to it all week. @fb02
Col: The subject looks forward to a staircase. @fb03
Ian: [e=neutral]Colby is in a committee. It is about me. @fb04
Col: [e=smile]We meet on Tuesdays. He makes the sandwiches. @fb05
At the end of the corridor is a green door. @fb06
Ian: We don't. @fb07
You wait for the rest of the sentence. That was all of it. @fb08
Col: [e=smug]There is a room behind it. Four steps by five, one desk. It is on my map. @fb09
Ian: [e=surprised]You have never been in there. @fb10
Col: No. The map needed a room. @fb11
> SCREEN FADEIN TIME=0.6
> TEXT Hide 6
> WAIT 0.4
> CLEAR all 0
-> Register
== Register
> BACKGROUND commonroom
> UILAYER Stairs HIDE TIME=0
> UILAYER Register TIME=0
> SCREEN FADEOUT TIME=0.8
> ACTOR Per POS=Right EXPRESSION=neutral
> ACTOR Cas POS=Left EXPRESSION=neutral
Per: You are the new one. Stand there, please. No. There. Thank you. @fb12
Per: This is the register. One line, one name, one lamp. Four hundred and twelve times. @fb13
> SFX Page
Per: First, those who live here. Casper. @fb14
Cas: Here. @fb15
Per: Absent. @fb16
Cas: I'm in the armchair. @fb17
Per: The armchair is present. You have been absent since spring. I have it in ink. @fb18
* Point at Casper @fb19
    Per: [e=surprised]I see a cat. It is sitting rather high. @fb20
    Cas: [e=smile]It's all right. Absent people get seconds. @fb21
* Sit down next to Casper @fb22
    Per: [e=worried]Please do not lean on absent people. @fb23
    Cas: [e=shy]There's room. @fb24
> SFX Page
Per: [e=neutral]Now you. One line is free. Number four hundred and twelve. @fb25
A drop falls from the page. @fb26
Per: [e=worried]It is wet. It was wet in spring, too. I have blotted it nine times. @fb27
> CLEAR Cas 0.3
> ACTOR Wes POS=Left EXPRESSION=smile
Wes: Four hundred and twelve? That's the lamp that was dark. @fb28
Per: [e=smug]Naturally. Rule 191. Whoever is neither seen nor paid for is struck off. @fb29
Cas (off): I'm paid for. @fb30
Wes: [e=neutral]Who was it? @fb31
Per: [e=neutral]I could not read the name. @fb32
> WAIT 1
Wes: [e=worried]You crossed out somebody you couldn't read. @fb33
Per: I crossed them out very neatly. @fb34
> WAIT 1
Wes: [e=sad]I kept the kettle on all spring. In case. @fb35
> WAIT 1
Per: [e=sad]I did not know that. @fb36
> SFX Open
> CLEAR Wes 0.3
> ACTOR Ned POS=Left EXPRESSION=laugh
Ned: Am I late? For what? @fb37
Per: [e=closed]For the roll. You are always late. That is how I know you are here. @fb38
Ned: [e=surprised]So if I came on time, you'd cross me out? @fb39
> WAIT 1
Per: [e=worried]I shall look at the wording. @fb40
Per: [e=neutral]Your invitation, please. It belongs in the file. @fb41
You take out the letter. The cat sits up. @fb42
> CLEAR Ned 0.3
> ACTOR Wes POS=Left EXPRESSION=neutral
Wes: [e=neutral]That's still damp. You came in a boat, not under one. @fb43
Cas (off): The cat likes it. The cat only likes fish. @fb44
* Hand over the letter @fb45
    set $SAVE_Letter = "given"
    Per: [e=smile]Thank you. It will be safe here. It will also be flat. @fb46
    > SFX Page
    He lays it on line 412. @fb47
    Per: [e=surprised]Curious. The stain fits. @fb48
* "I would like to keep it." @fb49
    set $SAVE_Letter = "kept"
    Per: [e=closed]Then I write "Letter seen". I have seen it. From here. @fb50
    Wes: [e=smile]Hang it by your lamp tonight. It may dry. @fb51
    Cas (off): It won't. @fb52
> SFX Page
Per: [e=smile]There. You have a line, a lamp and a bed. Try to be seen. @fb53
> SFX Close
> CLEAR Per 0.3
He leaves. The register stays open by the fire. @fb54
> ACTOR Ned POS=Right EXPRESSION=smile
Ned: [e=smile]He means it kindly. It took him three drafts. @fb55
Wes: [e=smile]Supper. You go first. I count better from behind. @fb56
> CLEAR Ned 0.3
> ACTOR Cas POS=Right EXPRESSION=surprised
Cas: The wet spot has moved. @fb57
Wes: [e=surprised]Moved where? @fb58
Cas: [e=smile]Over. It made room for your name. @fb59
> BGM Wind FADE=3 FADEOUT=1
The page dries round the new ink, and nowhere else. @fb60
> SCREEN FADEIN TIME=0.6
> TEXT Hide 6
> WAIT 0.4
> CLEAR all 0
-> Bed
== Bed
> UILAYER Register HIDE TIME=0
> UILAYER Bed TIME=0
> SCREEN FADEOUT TIME=0.8
> ACTOR Dov POS=Center EXPRESSION=smile
Dov: Here's your trunk. And thirty-four. @fb61
You look at him. @fb62
Dov: Your neck. I measure by eye. You'll have the scarf by Friday. @fb63
Bed 412 is made, and damp. Something under it sneezes. @fb64
Dov: [e=neutral]Dust bunnies. Nine, and shy. You take the lantern, I'll take the broom. @fb65
> SCREEN SHAKE Small TIME=0.5
> SFX Strike
It is soon over. They leave in single file and do not look at anyone. @fb66
Behind the bed a tidemark runs along the wall, at the height of your knee. @fb67
Dov hangs up your coat. He looks at the wall, and takes a higher hook. @fb68
> SCREEN FADEIN TIME=0.6
> TEXT Hide 6
> WAIT 0.4
> CLEAR all 0
-> Dawn
== Dawn
> BACKGROUND harbour
> UILAYER Bed HIDE TIME=0
> UILAYER Dawn TIME=0
> SCREEN FADEOUT TIME=0.8
> ACTOR Gar POS=Right EXPRESSION=neutral
Gar: Ten. @fb69
He goes down to the water and counts the steps again. @fb70
Gar: [e=worried]Ten. It's nine. It's always nine. @fb71
> ACTOR Cas POS=Left EXPRESSION=neutral
Casper's cat watches the lake the way one watches a door. @fb72
You ask Casper about your lamp. @fb73
> WAIT 1
Cas: That was my neighbour's lamp. Bring a towel. @fb74
> WAIT 1
