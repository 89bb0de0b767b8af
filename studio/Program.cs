using Nightlore.Studio;

IMaker[] makers =
[
    new PeopleMaker(),
    new PlaceMaker(),
];

return Commands.Run(args, makers);
