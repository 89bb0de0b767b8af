== Start
> BACKGROUND academy in 0.5
> SFX Wind LOOP IN=1.5 OUT=1 VOLUME=0.7
> ACTOR Dov POS=Center EXPRESSION=smile
Dov: [e=smile]Chin up. Thirty-four centimetres, still. Blue or green? @dov01
* Blue. @dov02
    Dov: [e=neutral]Blue. It goes with being late. @dov03
* Green. @dov04
    Dov: [e=neutral]Green. The pond will be pleased. @dov05
Dov: [e=neutral]The founder's statue lost a scarf on Tuesday. Wind, I thought. @dov06
Dov: [e=think]So I knitted another. Gone on Thursday. No wind on Thursday. @dov07
Dov: [e=surprised]Then I saw the small statue behind the chapel. Nobody looks there. It had two. @dov08
Dov: [e=closed]I had forgotten it. It hadn't forgotten itself. @dov09
> OBJECT Wool POSITION=2.4,-5.3,0 LOCAL_SCALE=2.2,2.2,1 FADE_IN=0.3
Dov: [e=smile]I'm making it mittens now. And yours. Hold this wool. @dov10
