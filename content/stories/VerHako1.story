== Start
> BACKGROUND academy in 0.5
> SFX Wind LOOP IN=1.5 OUT=1 VOLUME=0.7
> ACTOR Ver POS=Center EXPRESSION=laugh
Ver: [e=laugh]Don't move! Perfect! What a splendid way to stand! I only admire it! @ver01
Ver: [e=smile]People think my trade is sad. It's mostly flowers, sandwiches and finding the right song! @ver02
Ver: [e=neutral]Today I said goodbye to a sofa. Ninety years! The whole house came! @ver03
* What did you say? @ver04
    Ver: [e=smile]That it never once asked anybody to get up. @ver05
* A sofa? @ver06
    Ver: [e=surprised]Would you rather it went without a word? @ver07
Ver: [e=closed]Then it was quiet for a while. A good quiet. @ver08
Ver: [e=smile]Somebody told how they had learned to read on it. Then everybody had a story! @ver09
> OBJECT Sandwich POSITION=2.6,-5.2,0 LOCAL_SCALE=2.2,2.2,1 FADE_IN=0.3
Ver: [e=laugh]You see? Nobody wants to go home after my farewells! Sandwich? @ver10
